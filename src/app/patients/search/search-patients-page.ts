/*
 * Joins the search text of the route with headings that depend on the tenant's settings, and hands
 * both to the list as one context. Each update of the settings builds that context anew, which
 * makes the list refresh even if the query is the same. Each entry of the page asks the list to
 * compare itself with the shared cache, which another search may have filled in the meantime.
 */
import { Component, inject, viewChild } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { map, startWith } from 'rxjs';
import { AppConstants } from '../../core/constants/app-constants';
import { ConfigKeys } from '../../core/constants/config-keys';
import { RoutePaths } from '../../core/constants/route-paths';
import { SharedService } from '../../core/state/shared-service';
import { TenantSettings } from '../../core/state/tenant-settings';
import { TextService } from '../../core/ui/text-service';
import { FooterComponent } from '../../shared-ui/footer/footer-component';
import { HeaderComponent } from '../../shared-ui/header/header-component';
import type { PatientPageSettings } from './patient-search.records';
import { PatientsListComponent } from './patients-list-component';

@Component({
  selector: 'app-search-patients',
  imports: [FooterComponent, HeaderComponent, IonContent, PatientsListComponent],
  template: `
    @let search = manageSearchData();
    <app-header [headerTitle]="search.settings.header" />
    <ion-content>
      <app-patients-list [manageSearchData]="search" [listTitle]="search.settings.title" />
    </ion-content>
    <app-footer />
  `,
})
export class SearchPatientsPage {
  /**
   * This and the next two fields must stand before `manageSearchData`: its `startWith` calls
   * `checkConfigValues` at once, while the fields are still being set.
   */
  private readonly params = inject(ActivatedRoute).snapshot.paramMap;
  private readonly tenant = inject(TenantSettings);
  private readonly texts = inject(TextService);
  private readonly list = viewChild.required(PatientsListComponent);

  /** A new object at each change of the settings, on which the list fetches anew. */
  protected readonly manageSearchData = toSignal(
    inject(SharedService).configValuesUpdated.pipe(
      startWith(null),
      map(() => ({
        searchKey: this.params.get('name') ?? undefined,
        settings: this.checkConfigValues(),
      })),
    ),
    { requireSync: true },
  );

  /** The same text may have been searched again while this page lay on the navigation stack. */
  ionViewWillEnter(): void {
    // If the cache has rows for this query, the list takes them over. Otherwise it loads only
    // where its query differs or `forgetRows` has emptied the cache, so an entry doesn't repeat a
    // search without need.
    this.list().listPatients();
  }

  /**
   * `userPage` does more than label the page: add and invite both make the list use
   * `operationSearch`.
   */
  private checkConfigValues(): PatientPageSettings {
    const settings = (title: string, header: string, userPage: string) => ({
      title: this.texts.translate(title),
      header: this.texts.translate(header),
      userPage,
    });
    if (this.params.get('type') === RoutePaths.add) {
      return settings('LABELS.SELECT_VIRTUAL_PATIENT_TEXT', 'MENU.ADD_USERS', RoutePaths.add);
    }
    // The workflow changes only the title; the header and `userPage` are those of an invitation in
    // both cases.
    const workflow = this.tenant.getConfigValue(ConfigKeys.defaultPatientsWorkflow);
    const title =
      workflow === AppConstants.workflowAlternateContact
        ? 'LABELS.SELECT_PATIENT_ALTERNATE_CONTACT_TEXT'
        : 'LABELS.SELECT_PATIENT_TEXT';
    return settings(title, 'MENU.INVITE_USERS', RoutePaths.invite);
  }
}
