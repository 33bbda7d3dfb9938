import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { BehaviorSubject } from 'rxjs';
import { LoadingComponent, LoadingType } from './loading-component';

it('shows one message box at a time, and leaves none behind', async () => {
  const loading = new BehaviorSubject<[boolean, string]>([true, 'Downloading...']);
  TestBed.configureTestingModule({ providers: [provideTranslateService()] });
  const fixture = TestBed.createComponent(LoadingComponent);
  fixture.componentRef.setInput('loadingType', LoadingType.ApiLoading);
  fixture.componentRef.setInput('loading', loading);
  await fixture.whenStable();
  const shown = () => [...document.querySelectorAll('ion-alert')].map(({ message }) => message);

  loading.next([true, 'Rendering...']); // before the first box has opened
  await expect.poll(shown).toEqual(['Rendering...']);
  loading.next([false, '']);
  await expect.poll(shown).toEqual([]);
  loading.next([true, 'Deleting...']);
  await expect.poll(shown).toEqual(['Deleting...']);
  fixture.destroy();
  await expect.poll(shown).toEqual([]);
});
