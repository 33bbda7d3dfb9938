import { signal } from '@angular/core';
import { LeaveRef } from '../../base/helpers/leave-ref';
import { RefreshManagerService } from './refresh-manager-service';

it('refreshes the page on screen unless it is busy', () => {
  const manager = new RefreshManagerService();
  const isLoading = signal(false);
  const [first, second] = [
    { refreshData: vi.fn(), leaveRef: new LeaveRef() },
    { refreshData: vi.fn(), leaveRef: new LeaveRef(), isLoading },
  ];
  manager.register(first, first.leaveRef);
  manager.register(second, second.leaveRef);
  first.leaveRef.leave(); // the next page enters before this one is left
  manager.triggerRefresh();
  isLoading.set(true);
  manager.triggerRefresh();
  isLoading.set(false);
  second.leaveRef.leave();
  manager.triggerRefresh();
  expect(first.refreshData).not.toHaveBeenCalled();
  expect(second.refreshData).toHaveBeenCalledOnce();
});
