import { TestBed } from '@angular/core/testing';
import { FormControl } from '@angular/forms';
import { provideTranslateService } from '@ngx-translate/core';
import { Overlays } from '../../base/feedback/overlays';
import { AutoPayToggleComponent } from './auto-pay-toggle-component';

it.each([
  [false, true, 'OFF'],
  [true, true, 'FAILED'],
  [true, false, 'ON'],
  [true, undefined, 'ON'],
])('with auto-pay %s and a last payment that failed %s it reads %s', (isOn, lastPaymentFailed, state) => {
  const openModal = vi.fn();
  TestBed.configureTestingModule({
    providers: [provideTranslateService(), { provide: Overlays, useValue: { openModal } }],
  });
  const fixture = TestBed.createComponent(AutoPayToggleComponent);
  const element = fixture.nativeElement as HTMLElement;
  const control = new FormControl(!isOn, { nonNullable: true });
  fixture.componentRef.setInput('control', control);
  if (lastPaymentFailed !== undefined) fixture.componentRef.setInput('autoCopayPlan', { lastPaymentFailed });
  fixture.detectChanges();
  control.setValue(isOn);
  fixture.detectChanges();
  expect(element.querySelector('ion-toggle')?.textContent.trim()).toBe(`autoPayPostVisit.${state}`);
  element.querySelector('ion-button')?.click();
  expect(openModal).toHaveBeenCalledWith(
    expect.anything(),
    { topTitle: 'autoPayPostVisit.AUTO_COPAY', description: `autoPayPostVisit.${state}_HINT` },
    expect.anything(),
  );
});
