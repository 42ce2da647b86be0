import { NgModule, inject } from '@angular/core';
import { RouterModule } from '@angular/router';
import { WarmUp } from '../../core/state/warm-up';
import { HomePage } from './home-page';

@NgModule({
  imports: [
    RouterModule.forChild([{ path: '', component: HomePage, data: { title: 'MENU.HOME' } }]),
  ],
})
export class HomePageModule {
  constructor() {
    // The browser reads its tables of time zones and alphabets at their first use.
    inject(WarmUp).add(
      () => new Intl.DateTimeFormat('en-US', { timeZone: 'America/New_York' }).format(),
      () => new Intl.Collator(),
    );
  }
}
