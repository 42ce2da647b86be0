import { Service, Type, inject } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { RoutePaths } from '../constants/route-paths';

/** Every way to a new chat starts here. */
@Service()
export class NewChat {
  private readonly navigation = inject(NavController);

  /** People can't be chosen yet, so this leads to the place where messages are. */
  newMessageAction(): void {
    this.newChatAction();
  }

  /**
   * The chat of a patient, or with one.
   * @param _recipients the page that people are chosen on
   */
  newChatAction(
    _recipients?: Type<unknown>,
    _patientId?: number | string,
    _admissionId?: number | string,
  ): void {
    void this.navigation.navigateForward(RoutePaths.activeMessages);
  }
}
