import { Service, inject } from '@angular/core';
import { LazyArea, areaToken } from '../areas/lazy-area';
import { CommonService } from '../ui/common-service';

/** The steps from the wish to write to the page that people are chosen on. */
export interface NewChatFlow {
  /** Asks first for the patient and the admission, where the kind of user needs them. */
  newMessageAction(): unknown;
  /** The chat of a patient, or with one. */
  newChatAction(patientId?: number | string, admissionId?: number | string): unknown;
}

export const NEW_CHAT_FLOW = areaToken<NewChatFlow>('new chat flow');

/** Every way to a new chat starts here. */
@Service()
export class NewChat implements NewChatFlow {
  private readonly common = inject(CommonService);
  private readonly flow = new LazyArea(NEW_CHAT_FLOW);

  newMessageAction(): void {
    this.start((flow) => flow.newMessageAction());
  }

  newChatAction(patientId?: number | string, admissionId?: number | string): void {
    this.start((flow) => flow.newChatAction(patientId, admissionId));
  }

  private start(step: (flow: NewChatFlow) => unknown): void {
    this.flow.call(step).catch(() => {
      this.common.showMessage('ERROR_MESSAGES.SOMETHING_WENT_WRONG');
    });
  }
}
