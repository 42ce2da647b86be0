/*
 * Shows the forms that can be started and leads from a picked one to the viewer. Entering the page
 * decides whether the list is fetched or kept, and the query of that load, a patient and a
 * worklist, is kept in the paged list. That query later filters the fetched forms, tells whether
 * the next entry comes from another worklist, and goes along as the origin of a pick. The search
 * narrows only the rows already loaded.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { map } from 'rxjs';
import { AppConstants } from '../../core/constants/app-constants';
import { RoutePaths } from '../../core/constants/route-paths';
import { oneAtATime } from '../../core/helpers/one-at-a-time';
import { plainText } from '../../core/helpers/plain-text';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { onPageEntry } from '../../core/helpers/navigation-state';
import { NavController } from '../../core/ui/nav-controller';
import { FooterComponent } from '../../shared-ui/footer/footer-component';
import { HeaderComponent } from '../../shared-ui/header/header-component';
import { ListStateComponent } from '../../shared-ui/paged-list/list-state-component';
import { PagedList } from '../../shared-ui/paged-list/paged-list';
import { OfflineDownload } from '../offline/offline-download';
import { FormChecks } from './form-checks';
import { facingOf } from './form-pick';
import { FormStart, type PickOrigin } from './form-start';
import type { FormViewData, SendableForm } from './form-view-data';
import { OrderByPipe } from './order-by-pipe';
import { PatientProxy } from './patient-proxy';
import { SendableForms } from './sendable-forms';

interface OpeningState {
  patient: FormViewData;
  formType: string;
  /** The button under a worklist or the tiles has led here. */
  forceRefresh: boolean;
}

/**
 * Looked up with what facingOf gives for a form, so a new facing needs a badge here.
 */
const badges = {
  staff: 'GENERAL.STAFF',
  patient: 'GENERAL.PATIENT',
  practitioner: 'GENERAL.PRACTITIONER',
} as const;

/** The forms to pick from. */
@Component({
  selector: 'app-send-forms',
  imports: [
    FooterComponent,
    HeaderComponent,
    IonContent,
    ListStateComponent,
    OrderByPipe,
    TranslatePipe,
  ],
  providers: [FormChecks, FormStart, OfflineDownload, PatientProxy],
  templateUrl: './send-forms-page.html',
  styleUrl: './send-forms-page.scss',
})
export class SendFormsPage {
  private readonly navigation = inject(NavController);
  private readonly sendable = inject(SendableForms);
  private readonly start = inject(FormStart);

  /**
   * The service answers with the whole list at once, so the first page is also the last.
   */
  protected readonly loadedForms = new PagedList<SendableForm, PickOrigin>({
    fetchPage: ({ query: { patient, formType } }) =>
      this.sendable.list(patient).pipe(
        map((forms) => forms.filter((form) => isOffered(form, formType))),
        map((rows) => ({ rows, isLast: true })),
      ),
    idOf: ({ id }) => id,
  });
  protected readonly searchText = signal('');
  /**
   * Names lose their markup before the comparison, so a search cannot match a tag. An empty search
   * lets all rows through.
   */
  protected readonly forms = computed(() => {
    const wanted = this.searchText().toLowerCase();
    return this.loadedForms
      .rows()
      .map((form) => ({ form, name: plainText(form.name), badge: badges[facingOf(form)] }))
      .filter(({ name }) => name.toLowerCase().includes(wanted));
  });

  /**
   * Without view data the page stays as it is, search included. The search is cleared only when
   * the viewer is about to open, so the way back shows the full list.
   */
  protected readonly selectForm = oneAtATime(async (selectedForm: SendableForm) => {
    const viewData = await this.start.selectForm(selectedForm, this.loadedForms.query() ?? {});
    if (!viewData) return;
    this.searchText.set('');
    const state = { viewData, selectedForm };
    await this.navigation.navigateForward(RoutePaths.viewForms, { state });
  });

  constructor() {
    // With 'pending-forms' loaded, a forced entry for 'offline-forms' fetches again, while one for
    // 'pending-forms' keeps the rows. An entry with a patient fetches whatever is loaded, and so
    // does the first one, when the list is still idle.
    onPageEntry<OpeningState>(({ patient, formType, forceRefresh }) => {
      // Still on the stack from another worklist, it would send a form that is to be downloaded.
      const isFromElsewhere = forceRefresh && formType !== this.loadedForms.query()?.formType;
      // The way back from the viewer finds the list as it was left.
      if (this.loadedForms.status() !== 'idle' && !patient && !isFromElsewhere) return;
      void this.loadedForms.load({ patient: patient?.recipient, formType });
    });
  }
}

/** Only what staff fill themselves can be filled without a network. */
function isOffered(form: SendableForm, formType?: string): boolean {
  // Outside the offline worklist, or without a worklist, each form passes.
  return formType !== AppConstants.formTypes.offline || facingOf(form) === AppConstants.staffValue;
}
