/*
 * Fetches translations of chat rows from the server and hands them out by message id, so a view
 * can show them without changing the row. Loaded history, an arriving row or translation being
 * switched on leads to messageTranslate, which picks rows with rowsToTranslate, marks them in
 * asked, sends one request and merges the answer into the translations signal. shownFor reads that
 * signal, and when the service is destroyed the translations gathered are posted as a log. While
 * isTranslationEnabled is false, none of this happens.
 */
import { DestroyRef, Injectable, computed, effect, inject, signal, untracked } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { firstValueFrom } from 'rxjs';
import { AppIdentity } from '../../core/config/app-identity';
import { ApiEndpoints } from '../../core/constants/api-endpoints';
import { HttpService } from '../../core/http/http-service';
import { logError } from '../../core/http/log-error';
import { SharedService } from '../../core/state/shared-service';
import { CommonService } from '../../core/ui/common-service';
import { unicodeConvert } from '../../shared-ui/pipes/unicode-convert-pipe';
import { ChatMessage } from '../chat-records';
import { RoomHistory } from '../history/room-history';
import { Room } from '../page/room';
import { RoomSwitches } from '../page/room-switches';
import type { TranslationLogEntry } from './translation.records';
import { Translations, languageOf, rowsToTranslate, translationOf } from './translation-rules';

interface TranslationReply {
  data?: { translations?: { translatedText: string; detectedSourceLanguage: string }[] };
}

/** Keeps translations of other members' messages beside the rows, which keep their own text. */
@Injectable()
export class RoomTranslation {
  private readonly common = inject(CommonService);
  private readonly history = inject(RoomHistory);
  private readonly http = inject(HttpService);
  private readonly room = inject(Room);
  private readonly shared = inject(SharedService);
  private readonly switches = inject(RoomSwitches);
  private readonly destroyRef = inject(DestroyRef);

  private readonly language = languageOf(navigator.language);
  private readonly translations = signal<Translations>(new Map());
  private readonly isSwitchedOn = signal(false);
  /** Ids of the rows whose request is under way. */
  private readonly asked = new Set<string>();

  readonly toggleTranslationCheck = this.isSwitchedOn.asReadonly();
  /**
   * With toggleTranslate on, only the reader's button counts: unpressed, nothing is translated
   * even if chatAutoTranslate is true. With it off, the button has no say.
   */
  readonly isTranslationEnabled = computed(() =>
    this.switches.toggleTranslate() ? this.isSwitchedOn() : this.switches.chatAutoTranslate(),
  );

  constructor() {
    effect(() => {
      // messageTranslate reads the message list and the translations before its first await.
      // Without untracked, the effect would depend on both and run again after each answer it
      // stores.
      if (this.isTranslationEnabled()) untracked(() => void this.messageTranslate());
    });
    // takeUntilDestroyed without an argument needs an injection context, so these subscriptions
    // have to be made in the constructor.
    this.history.loaded$.pipe(takeUntilDestroyed()).subscribe(() => void this.messageTranslate());
    this.history.arrived$
      .pipe(takeUntilDestroyed())
      .subscribe((row) => void this.messageTranslate([row]));
    // Only the switch is reset. The translations stay in the map, so switching on again shows them
    // without a new request.
    this.shared.configValuesUpdated
      .pipe(takeUntilDestroyed())
      .subscribe(() => this.isSwitchedOn.set(false));
    this.destroyRef.onDestroy(() => this.saveTranslationLog());
  }

  enableTranslation(): void {
    this.isSwitchedOn.update((isOn) => !isOn);
  }

  /** What the row shows in place of its own text, if anything. */
  shownFor(row: ChatMessage): string | undefined {
    return this.isTranslationEnabled() ? translationOf(row, this.translations()) : undefined;
  }

  private async messageTranslate(candidates = this.history.chatMessages() ?? []): Promise<void> {
    if (!this.isTranslationEnabled()) return;
    const rows = rowsToTranslate(
      candidates.filter(({ id }) => !this.asked.has(id)),
      this.translations(),
      { userId: this.room.currentUser, language: this.language },
    );
    if (rows.length === 0) return;
    // No await lies between the filter on asked and this line, so two overlapping calls can't both
    // pick the same row.
    rows.forEach(({ id }) => this.asked.add(id));
    try {
      this.translatedMessageList(rows, await this.request(rows));
    } catch (error) {
      logError(error);
      // A request may fail after the room has closed; by then the failure is logged but no longer
      // shown.
      if (!this.destroyRef.destroyed) this.tellUnavailable();
    } finally {
      // Also runs after a failure, so the next trigger can ask for these rows again. Rows that got
      // a translation are kept out by their entry in the map.
      rows.forEach(({ id }) => this.asked.delete(id));
    }
  }

  private request(rows: readonly ChatMessage[]): Promise<TranslationReply | null> {
    // Half an emoji, as servers leave where they cut a text, can't be encoded.
    const texts = rows.map(({ message }) =>
      encodeURIComponent(unicodeConvert(message).replace(/\p{Surrogate}/gu, '')),
    );
    // The texts are encoded one by one before joining, so an "&" in a message can't pass for the
    // separator: "a b" and "c&d" give "a%20b&q=c%26d".
    return firstValueFrom(
      this.http.doPost<TranslationReply | null>({
        endpoint: ApiEndpoints.messageTranslate,
        extraParams: { room: this.room.roomId },
        payload: { chatroomMessages: texts.join('&q='), ccLang: this.language },
        loader: false,
      }),
    );
  }

  /** The answer is in the order of the request, whatever has become of the list since. */
  private translatedMessageList(
    rows: readonly ChatMessage[],
    reply: TranslationReply | null,
  ): void {
    const answers = reply?.data?.translations;
    if (!answers) return this.tellUnavailable();
    // A signal ignores changes made inside the map that it already holds, so a copy is filled and
    // set.
    const known = new Map(this.translations());
    rows.forEach(({ id, userid, message }, index) => {
      const answer = answers.at(index);
      // The reader's own rows are sent along with foreign ones, but their answers are dropped
      // here. They must not be filtered out earlier, or the index would no longer match the
      // answers.
      if (!answer || userid === this.room.currentUser) return;
      known.set(id, {
        message,
        translation: answer.translatedText,
        fromLang: answer.detectedSourceLanguage,
      });
    });
    this.translations.set(known);
  }

  private tellUnavailable(): void {
    const key = 'ERROR_MESSAGES.NO_TRANSLATION_AVAILABLE';
    this.common.showMessage(key, { params: { appName: AppIdentity.name } });
  }

  private saveTranslationLog(): void {
    // A sign-out closes the page too.
    if (!this.isTranslationEnabled() || !this.shared.userData()) return;
    const traslatedData = [...this.translations().values()].map(
      (translation): TranslationLogEntry => ({
        ...translation,
        toLang: this.language,
        chatRoomId: String(this.room.roomId),
        userId: this.room.currentUser,
      }),
    );
    // Not tied to destroyRef, which would cancel the request at the very moment that it is sent.
    this.http
      .doPost({
        endpoint: ApiEndpoints.translationLogs,
        payload: traslatedData,
        loader: false,
        skipErrorHandling: true,
      })
      .subscribe({ error: logError });
  }
}
