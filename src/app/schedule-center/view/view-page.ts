/*
 * Puts together the page for a single visit. The loader supplies the visit and what the user may
 * do with it, and one computed value combines these with tenant settings and translated texts for
 * the template. The nurse's form, when it is shown, works on the same loader and actions, and the
 * page asks it about unsaved input.
 */
import { Component, computed, inject, viewChild } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { ConfigKeys } from '../../core/constants/config-keys';
import { StaffStatus } from '../../core/constants/visit-schedule-constants';
import { SharedService } from '../../core/state/shared-service';
import { TenantSettings } from '../../core/state/tenant-settings';
import { TimeZones } from '../../core/server-config/time-zones';
import { TextService } from '../../core/ui/text-service';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import type { PageWithInput } from '../../core/unsent/unsaved-input';
import { FooterComponent } from '../../shared-ui/footer/footer-component';
import { HeaderComponent } from '../../shared-ui/header/header-component';
import { LoadFailureComponent } from '../../shared-ui/load-failure/load-failure-component';
import { listedDays } from '../rules/listed-days';
import { isDraft, staffStatusOf } from '../rules/visit-status';
import type { ShownVisit } from './view-rules';
import { ViewedVisitActions } from './viewed-visit-actions';
import { ViewedVisitLoader } from './viewed-visit-loader';
import { visitFacts } from './visit-facts';
import { VisitFactsComponent } from './visit-facts-component';
import { VisitFilesComponent } from './visit-files-component';
import { NurseVisitFormComponent } from './nurse-visit-form-component';

/**
 * Providing the loader and the actions here gives each opened page its own pair, shared with its
 * child components. Provided in the root instead, the state of one visit would carry over to the
 * next.
 */
@Component({
  selector: 'app-view',
  imports: [
    FooterComponent,
    HeaderComponent,
    IonContent,
    LoadFailureComponent,
    TranslatePipe,
    VisitFactsComponent,
    VisitFilesComponent,
    NurseVisitFormComponent,
  ],
  providers: [ViewedVisitActions, ViewedVisitLoader],
  templateUrl: './view-page.html',
  styleUrl: './view-page.scss',
})
export class ViewPage implements PageWithInput {
  private readonly settings = inject(TenantSettings);
  private readonly texts = inject(TextService);
  private readonly timeZones = inject(TimeZones);
  /**
   * Undefined while the form isn't rendered, hence the optional call in `hasUnsavedInput`.
   */
  private readonly form = viewChild(NurseVisitFormComponent);

  protected readonly loader = inject(ViewedVisitLoader);
  protected readonly actions = inject(ViewedVisitActions);
  protected readonly disableSideMenu = inject(SharedService).disableSideMenu;

  /**
   * Reads its signals anew on a change, so a reloaded visit, new access or late names update the
   * whole view without further calls.
   */
  protected readonly view = computed(() => {
    const [visit, access] = [this.loader.visit(), this.loader.access()];
    // Visit and access are both needed. Until they are there the view is undefined, and the
    // template must cope with that.
    if (!visit || !access) return undefined;
    const zone = visit.record.locationTimeZone;
    const translate = (key: string | undefined) => this.texts.translate(key);
    const facts = visitFacts(visit, {
      names: this.loader.names(),
      zoneName: translate(this.timeZones.nameOf(zone)),
      showsMileage: this.settings.isEnableConfig(ConfigKeys.visitEnableTotalMileageField),
      showsDriveTime: this.settings.isEnableConfig(ConfigKeys.visitEnableDriveTimeField),
      isEditing: !access.isDisabledField,
      isForPatient: !access.staffUser,
      translate,
    });
    const isConfirmed = staffStatusOf(visit.record) === StaffStatus.confirmed;
    // Three conditions have to hold: logged-in staff, a staff status of confirmed, and a side menu
    // that isn't disabled. The patient's status plays no part.
    const startsInCalendar = access.loggedStaff && isConfirmed && !this.disableSideMenu();
    return {
      visit,
      facts,
      isDraft: isDraft(visit.record),
      // Without the message center, staff would never learn of a message.
      offersChat: this.settings.isEnableConfig(ConfigKeys.enableMsgCenter),
      startsInCalendar,
      series: this.seriesOf(visit),
      ...access,
    };
  });

  /** Of a visit that was opened without a day. The rule, all that a link has, knows no single changes. */
  private seriesOf({ days }: ShownVisit) {
    // Missing days and an empty list mean different things: without days there is nothing to say
    // about a series, while an empty list means that no occurrence is left.
    if (!days) return undefined;
    if (!days.length)
      return { text: 'MESSAGES.VISIT_SERIES_IS_OVER', values: {}, mayDiffer: false };
    // The days are joined into one translated text. With three of them the message is the one for
    // the next of a series and `count` is 3; with a single day it is the one for the last.
    const listed = listedDays(days, (key, params) => this.texts.translate(key, params));
    return {
      text: days.length > 1 ? 'MESSAGES.VISIT_NEXT_OF_SERIES' : 'MESSAGES.VISIT_LAST_OF_SERIES',
      values: { count: days.length, days: listed },
      mayDiffer: this.loader.isOpenedByLink(),
    };
  }

  /**
   * A decline in progress counts as input too, even when no form is shown.
   */
  hasUnsavedInput(): boolean {
    return !!this.form()?.hasUnsavedInput() || this.actions.isDeclining();
  }
}
