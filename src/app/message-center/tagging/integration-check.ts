import { Service, inject } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { IntegrationAction } from '../../core/constants/enumerations';
import { escapeHtml } from '../../core/helpers/escape-html';
import { Failures } from '../../core/ui/failures';
import { Questions } from '../../core/ui/questions';
import { TextService } from '../../core/ui/text-service';
import type { TagChoice } from './tag-records';
import { TagService } from './tag-service';

/** Warns before a tag is set whose message would not reach the patient's record. */
@Service()
export class IntegrationCheck {
  private readonly questions = inject(Questions);
  private readonly failures = inject(Failures);
  private readonly tags = inject(TagService);
  private readonly texts = inject(TextService);

  /** True when all is well, or when the user goes on in spite of the warning. */
  async allows({ selectedTags, selectedUser }: TagChoice): Promise<boolean> {
    const check = this.tags.getDocTypeIntegrationStatus({
      patientId: selectedUser.id,
      messageId: selectedTags[0].id,
      admissionId: selectedUser.admissionId,
      action: IntegrationAction.ADD_MESSAGE_TAG,
    });
    try {
      const reply = await firstValueFrom(check);
      if (!reply?.success) this.failures.show(reply?.message);
      return !!reply?.success;
    } catch (error) {
      return this.askToContinue(
        (error as { status?: { message?: string } } | null)?.status?.message,
      );
    }
  }

  private askToContinue(problem: string | undefined): Promise<boolean> {
    const text = problem || this.texts.translate('ERROR_MESSAGES.SOMETHING_WENT_WRONG');
    const advice = this.texts.translate('MESSAGES.YOU_CAN_CONTINUE_ANYWAY');
    return this.questions.ask({
      message: `<b>${escapeHtml(text)}</b><br><br>${advice}`,
      deed: 'BUTTONS.CONTINUE_ANYWAY',
      refusal: 'BUTTONS.GO_BACK',
    });
  }
}
