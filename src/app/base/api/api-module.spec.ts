/*
 * Checks the two refusals of the `ApiModule` constructor by creating modules directly, with chosen
 * parent injectors.
 */
import { HttpClient } from '@angular/common/http';
import { createNgModule, Injector, NgModule } from '@angular/core';
import { ApiModule } from './api-module';

/**
 * Two empty subclasses are enough, because the guard looks for the class being created and not for
 * `ApiModule` itself.
 */
@NgModule()
class GroupsApiModule extends ApiModule {}

@NgModule()
class PeopleApiModule extends ApiModule {}

describe('ApiModule', () => {
  // An empty object will do, as the constructor asks whether a client is there and never calls it.
  const withHttp = Injector.create({ providers: [{ provide: HttpClient, useValue: {} }] });

  it('is loaded once for each service', () => {
    // This module's injector becomes the parent of the next ones: there the guard finds
    // `GroupsApiModule`, but no `PeopleApiModule`.
    const injector = createNgModule(GroupsApiModule, withHttp).injector.get(Injector);
    expect(() => createNgModule(PeopleApiModule, injector)).not.toThrow();
    expect(() => createNgModule(GroupsApiModule, injector)).toThrow(
      'ApiModule is already loaded. Import in your base AppModule only.',
    );
  });

  it('asks for the HTTP client', () => {
    // A provided null looks to the constructor just like a missing client.
    const without = Injector.create({ providers: [{ provide: HttpClient, useValue: null }] });
    expect(() => createNgModule(GroupsApiModule, without)).toThrow('Import the HTTP client module in your AppModule.');
  });
});
