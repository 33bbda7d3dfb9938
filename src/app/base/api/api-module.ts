import { HttpClient } from '@angular/common/http';
import { inject, NgModule } from '@angular/core';

/** The base of each service's module. Its `forRoot` provides the configuration of the service's clients. */
@NgModule()
export abstract class ApiModule {
  constructor() {
    if (inject(new.target, { optional: true, skipSelf: true })) {
      throw new Error('ApiModule is already loaded. Import in your base AppModule only.');
    }
    if (!inject(HttpClient, { optional: true })) {
      throw new Error('There is no HTTP client. Import the HTTP client module in your AppModule.');
    }
  }
}
