/*
 * Changes the status of a message on the server, to deleted or back, after the user has confirmed
 * it. One path serves both directions: the action picks the wording, goes into the request and
 * decides which state of the row counts as done. The row itself is not altered here; the room's
 * history loads it again after a success.
 */
import { Injectable, inject } from '@angular/core';
import { ApiEndpoints } from '../../core/constants/api-endpoints';
import { escapeHtml } from '../../core/helpers/escape-html';
import { HttpService } from '../../core/http/http-service';
import { untold } from '../../core/interceptors/app-http-interceptor';
import { CommonService } from '../../core/ui/common-service';
import { Failures } from '../../core/ui/failures';
import { Questions } from '../../core/ui/questions';
import { isDeleted } from '../chat-message';
import { ChatMessage } from '../chat-records';
import { RoomHistory } from '../history/room-history';

/**
 * The keys are also the values that the server gets as the action, so they can't be renamed
 * freely.
 */
const wording = {
  delete: {
    question: { message: 'MESSAGES.DELETE_MESSAGE_CONFIRM', deed: 'BUTTONS.DELETE' },
    refusal: 'MESSAGES.MESSAGE_DELETE_FAILED',
  },
  undo: {
    question: { message: 'MESSAGES.UNDO_MESSAGE_CONFIRM', deed: 'BUTTONS.UNDO_MESSAGE' },
    refusal: 'MESSAGES.MESSAGE_UNDO_FAILED',
  },
};

type StatusAction = keyof typeof wording;

interface StatusReply {
  status?: boolean;
  messageId?: number | string;
  message?: string;
}

/** Deletes a message of the user's own, and brings it back. */
@Injectable()
export class MessageDeletion {
  private readonly common = inject(CommonService);
  private readonly questions = inject(Questions);
  private readonly failures = inject(Failures);
  private readonly history = inject(RoomHistory);
  private readonly http = inject(HttpService);

  async deleteUndoMessageConfirm(row: ChatMessage, action: StatusAction): Promise<void> {
    // A message with tagged items can't be deleted, and the user learns this before any question
    // is asked. Undo is not held back by it.
    if (action === 'delete' && row.tagedItems?.length) {
      this.common.showToast({ message: 'MESSAGES.DELETE_TAGGED_MESSAGE_INFO', color: 'dark' });
      return;
    }
    const isMeant = await this.questions.ask(wording[action].question);
    if (isMeant) await this.deleteOrUndoMessage(row, action);
  }

  private async deleteOrUndoMessage({ id }: ChatMessage, action: StatusAction): Promise<void> {
    // Looks the row up anew at each call, so it sees changes made while the question or the
    // request was open. For 'delete' the row must be deleted, for 'undo' it must not be. A row
    // that is not in the history counts as not done.
    const isDone = () => {
      const row = this.history.find(id);
      return !!row && isDeleted(row) === (action === 'delete');
    };
    const reply = await this.failures.answerOf(
      this.http.doPut<StatusReply>({
        endpoint: ApiEndpoints.messageStatusEndpoint,
        payload: { id: Number(id), action },
        context: untold,
      }),
      isDone,
    );
    // No answer means there is nothing to reload, and no refusal by the server to tell of.
    if (!reply) return;
    if (!reply.status) {
      // The same may have been done in another tab while the question was open.
      if (!isDone()) this.failures.show(wording[action].refusal);
      return;
    }
    // The server's text is plain text, so it is escaped before the toast gets it.
    if (reply.message) this.common.showToast({ message: escapeHtml(reply.message) });
    // The socket tells of it too, but may be down.
    this.history.reloadMessage(reply.messageId ?? id);
  }
}
