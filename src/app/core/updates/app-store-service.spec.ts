import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { firstValueFrom } from 'rxjs';
import { MaintenanceInterceptor } from '../pipeline/maintenance-interceptor';
import { MaintenanceService } from '../pipeline/maintenance-service';
import { withInterceptorClasses } from '../pipeline/with-interceptor-classes';
import { AppStoreService } from './app-store-service';

it.each([
  [200, { results: [{ version: '2.4.0' }] }, '2.4.0'],
  [200, { results: [] }, null],
  [503, null, null], // Apple's maintenance isn't the practice's
])('an answer %i %j from the store means version %s', async (status, body, version) => {
  TestBed.configureTestingModule({
    providers: [provideHttpClient(withInterceptorClasses(MaintenanceInterceptor)), provideHttpClientTesting()],
  });
  const answer = firstValueFrom(TestBed.inject(AppStoreService).getVersion());
  TestBed.inject(HttpTestingController)
    .expectOne(({ url }) => url.endsWith('/lookup'))
    .flush(body, { status, statusText: 'so it is' });
  expect(await answer).toBe(version);
  expect(TestBed.inject(MaintenanceService).isInMaintenanceMode).toBe(false);
});
