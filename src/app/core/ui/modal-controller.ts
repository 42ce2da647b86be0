import { Service } from '@angular/core';
// eslint-disable-next-line @typescript-eslint/no-restricted-imports
import { ModalController as KitController } from '@ionic/angular/modal-controller';

/** The kit's own needs a provider at the start, which would bring its modals into the first load. */
@Service()
export class ModalController extends KitController {}
