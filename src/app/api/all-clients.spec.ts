import { HttpClient } from '@angular/common/http';
import { Injector, runInInjectionContext, type Type } from '@angular/core';
import type { Arg, Operation } from '../base/api/rest-client';

declare global {
  interface ImportMeta {
    glob(pattern: string, options: { eager: true }): Record<string, Record<string, Type<object>>>;
  }
}

const files = import.meta.glob('./**/*-{api,service}.ts', { eager: true });
const injector = Injector.create({ providers: [{ provide: HttpClient, useValue: {} }] });

/** Every operation of every client, with the name it is called by. */
const operations = Object.values(files)
  .flatMap((file) => Object.values(file))
  .flatMap((client) => Object.entries(runInInjectionContext(injector, () => new client())))
  .filter((member): member is [string, Operation<unknown, Arg[]>] => typeof member[1] === 'function');

describe('the clients of all services', () => {
  it('name each operation after its path and method', () => {
    // Operations named by hand, those of the legacy services above all, can't be checked this way.
    const named = operations.filter(([name]) => /^v\d/.test(name));
    const spelt = named.map(([, { request }]) =>
      request
        .replace(/^(\w+) (.*)/, '$2$1')
        .replace(/\W/g, '')
        .toLowerCase(),
    );
    expect(named.length).toBeGreaterThan(800);
    expect(spelt).toEqual(named.map(([name]) => name.toLowerCase()));
  });

  it('fill every place in a path', () => {
    const places = operations.map(([name, { request }]) => [name, ...(request.match(/(?<={)\w+(?=})/g) ?? []).sort()]);
    const values = operations.map(([name, { args }]) => [
      name,
      ...args
        .filter((arg) => arg.place === 'path')
        .map((arg) => arg.name)
        .sort(),
    ]);
    expect(operations.length).toBeGreaterThan(1200);
    expect(values).toEqual(places);
  });
});
