import { ElementRef, inject } from '@angular/core';
import { RoutePaths } from '../core/constants/route-paths';
import { NavController } from '../core/ui/nav-controller';

/**
 * Closes the component's own modal or popover, never one that lies below it: a second tap may come
 * while it is closing. Shown as the page of its route, it leads to the calendar instead.
 */
export function injectClose<Result>(): (result?: Result) => void {
  const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  const navCtrl = inject(NavController);
  return (result) => {
    const overlay = host.closest<HTMLIonModalElement>('ion-modal, ion-popover');
    void (overlay
      ? overlay.dismiss(result)
      : navCtrl.navigateBack(RoutePaths.scheduleCenterVisits));
  };
}
