/*
 * Puts the app's header and footer around a line of text and lists the states in which to see
 * them, along with the plain header by itself. `PageFrame` takes title, picture and filter mark
 * from the inputs of a state and passes the footer's `backAck` on as its own output. The filter
 * mark travels through CommonService, not through an input of the header.
 */
import { Component, OnInit, inject, input, output } from '@angular/core';
import { ConfigKeys } from '../../../src/app/core/constants/config-keys';
import { CommonService } from '../../../src/app/core/ui/common-service';
import { FooterComponent } from '../../../src/app/shared-ui/footer/footer-component';
import { HeaderComponent } from '../../../src/app/shared-ui/header/header-component';
import { HeaderPlainComponent } from '../../../src/app/shared-ui/header/header-plain-component';
import type { GalleryStates } from '../state';

const longTitle = 'Home infusion of Maximiliana Featherstonehaugh-Cholmondeley, first week';

/** What stands above and below every page. */
@Component({
  imports: [FooterComponent, HeaderComponent],
  template: `
    <app-header [headerTitle]="headerTitle()" [headerImage]="headerImage()" />
    <p>The page</p>
    <app-footer [blockNavigation]="true" (backAck)="backAck.emit($event)">
      <button type="button">Save</button>
    </app-footer>
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      min-height: 100vh;
    }
    p {
      flex: 1;
      padding: 0 16px;
    }
  `,
})
class PageFrame implements OnInit {
  readonly headerTitle = input('Forms');
  readonly headerImage = input(false);
  readonly isFiltered = input(false);
  readonly backAck = output<boolean>();

  private readonly common = inject(CommonService);

  /**
   * In the constructor `isFiltered` would still give its default; by now the value from the state
   * is bound.
   */
  ngOnInit(): void {
    this.common.notifySearchFilterApplied(this.isFiltered());
  }
}

/**
 * prepareGallery lays these over the settings of the signed-in user, so a key given here wins.
 */
const config = {
  [ConfigKeys.showElevio]: '1',
  [ConfigKeys.showTalentlmsTutorial]: '1',
  [ConfigKeys.talentlmsUrl]: 'https://learn.example.org/',
  [ConfigKeys.talentlmsIdpId]: 'idp',
};

/**
 * With `headerImage` set, `headerTitle` carries the path of a picture instead of words.
 */
export const states: GalleryStates = {
  page: { component: PageFrame, config },
  filtered: { component: PageFrame, inputs: { isFiltered: true } },
  'long-title': { component: PageFrame, config, inputs: { headerTitle: longTitle } },
  picture: {
    component: PageFrame,
    inputs: { headerTitle: 'assets/organizations/vorabel/images/vb-logo.png', headerImage: true },
  },
  modal: { component: HeaderPlainComponent, inputs: { headerTitle: longTitle } },
  'modal-with-icon': {
    component: HeaderPlainComponent,
    inputs: { headerTitle: longTitle, type: 'rightCloseIcon' },
  },
};
