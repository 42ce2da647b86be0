import { NgModule, inject } from '@angular/core';
import { RouterModule } from '@angular/router';
import { WarmUp } from '../../core/state/warm-up';
import { HomePage } from './home-page';
import { homeTiles } from './home-tiles';

@NgModule({
  imports: [
    RouterModule.forChild([{ path: '', component: HomePage, data: { title: 'MENU.HOME' } }]),
  ],
})
export class HomePageModule {
  /** Fetched while people type their password. Browsers use a picture again only while it is held. */
  readonly tilePictures = homeTiles(() => true)
    .flat()
    .map(({ icon }) => Object.assign(new Image(), { src: `assets/icon/home/${icon}` }));

  constructor() {
    // The browser reads its tables of time zones and alphabets at their first use.
    inject(WarmUp).add(
      () => new Intl.DateTimeFormat('en-US', { timeZone: 'America/New_York' }).format(),
      () => new Intl.Collator(),
    );
  }
}
