import { Component, ViewContainerRef, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { defer, retry } from 'rxjs';

const retryMs = 3000;

/** Keeps the menu's place until its code is there. A `@defer` block asks for lost code only once. */
@Component({ selector: 'app-menu-outlet', template: '' })
export class MenuOutlet {
  constructor() {
    const place = inject(ViewContainerRef);
    defer(() => import('./menu/side-menu-component'))
      .pipe(retry({ delay: retryMs }), takeUntilDestroyed())
      .subscribe(({ SideMenuComponent }) => place.createComponent(SideMenuComponent));
  }
}
