import { HttpHandler, type HttpHandlerFn, type HttpInterceptor, withInterceptors } from '@angular/common/http';
import { inject, type Type } from '@angular/core';

/** Takes interceptors that are classes. Angular's own `withInterceptorsFromDi` may go in a later release. */
export function withInterceptorClasses(...types: Type<HttpInterceptor>[]): ReturnType<typeof withInterceptors> {
  return withInterceptors(types.map((type) => (request, next) => inject(type).intercept(request, new Next(next))));
}

class Next extends HttpHandler {
  constructor(readonly handle: HttpHandlerFn) {
    super();
  }
}
