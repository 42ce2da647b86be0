/*
 * Asks the server about one selected tag after another, for the chosen patient and admission,
 * whether a message with that tag can be passed on. A reply without success ends the run with its
 * message shown and a refusal. Requests that fail are gathered as texts instead, and one question
 * then lets the user go on or turn back.
 */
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
    const problems = new Set<string>();
    for (const { id } of selectedTags) {
      const check = this.tags.getDocTypeIntegrationStatus({
        patientId: selectedUser.id,
        messageId: id,
        admissionId: selectedUser.admissionId,
        action: IntegrationAction.ADD_MESSAGE_TAG,
      });
      try {
        const reply = await firstValueFrom(check);
        // A null reply counts as unsuccessful too. Later tags are then not asked about, and texts
        // gathered so far lead to no question.
        if (reply?.success) continue;
        this.failures.show(reply?.message);
        return false;
      } catch (error) {
        const text = (error as { status?: { message?: string } } | null)?.status?.message;
        // Equal texts are kept once: three tags that fail with the same message give one line.
        problems.add(text || this.texts.translate('ERROR_MESSAGES.SOMETHING_WENT_WRONG'));
      }
    }
    return problems.size === 0 || this.askToContinue([...problems]);
  }

  private askToContinue(problems: readonly string[]): Promise<boolean> {
    // Each text is escaped before the join, so that only the line breaks added here act as markup.
    const text = problems.map(escapeHtml).join('<br>');
    const advice = this.texts.translate('MESSAGES.YOU_CAN_CONTINUE_ANYWAY');
    return this.questions.ask({
      message: `<b>${text}</b><br><br>${advice}`,
      deed: 'BUTTONS.CONTINUE_ANYWAY',
      refusal: 'BUTTONS.GO_BACK',
    });
  }
}
