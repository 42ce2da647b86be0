/*
 * Turns the choice of a flow into navigation to the form list. Beginning with the form goes there
 * at once; beginning with the patient opens the recipient chooser first and takes the chosen
 * patient along in the navigation state. The worklist read on page entry is remembered and added
 * to either navigation, so it must survive a return to this page.
 */
import { Component, inject, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { AppConstants } from '../../core/constants/app-constants';
import { RoutePaths } from '../../core/constants/route-paths';
import { oneAtATime } from '../../core/helpers/one-at-a-time';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { onPageEntry } from '../../core/helpers/navigation-state';
import { NavController } from '../../core/ui/nav-controller';
import { FooterComponent } from '../../shared-ui/footer/footer-component';
import { HeaderComponent } from '../../shared-ui/header/header-component';
import { RecipientChooser } from './recipients/recipient-chooser';

type Flow = 'form' | 'patient';

/** Asks whether to begin with the form or with the patient. */
@Component({
  selector: 'app-form-flow',
  imports: [FooterComponent, HeaderComponent, IonContent, TranslatePipe],
  templateUrl: './form-flow-page.html',
  styleUrl: './form-flow-page.scss',
})
export class FormFlowPage {
  private readonly chooser = inject(RecipientChooser);
  private readonly navigation = inject(NavController);

  private formType?: string;
  protected readonly flows = [
    { name: 'form', label: 'LABELS.FORM_DRIVEN' },
    { name: 'patient', label: 'LABELS.PATIENT_DRIVEN' },
  ] as const;
  protected readonly ticked = signal<Flow | undefined>(undefined);

  /**
   * Wrapped so that a second tap does not start another chooser or navigation while the first is
   * still running.
   */
  private readonly follow = oneAtATime(async (flow: Flow) => {
    if (flow === 'form') {
      this.ticked.set(flow);
      return this.openForms({});
    }
    const patient = await this.chooser.choose({
      drivenBy: AppConstants.patientValue,
      associatedPatient: true,
    });
    // Giving up in the chooser leaves the user on this page, free to choose again.
    if (patient) await this.openForms({ patient });
  });

  constructor() {
    onPageEntry<{ formType: string; forceRefresh: boolean }>((state) => {
      // The way back from the form list carries no state, and must not forget the worklist.
      if (state.forceRefresh || state.formType) this.formType = state.formType;
    });
  }

  /**
   * Ionic can keep the page alive beneath the next one, so the tick would still be there on
   * return.
   */
  ionViewDidLeave(): void {
    this.ticked.set(undefined);
  }

  protected chooseFormFlow(flow: Flow, box: HTMLInputElement): void {
    // The browser toggles a checkbox on its own at a click. The patient flow never sets the
    // signal, so its box is cleared by hand; a second click on the form box would untick it, so it
    // is ticked again.
    box.checked = flow === 'form';
    void this.follow(flow);
  }

  private async openForms(state: object): Promise<void> {
    await this.navigation.navigateForward(RoutePaths.sendForms, {
      state: { ...state, formType: this.formType },
    });
  }
}
