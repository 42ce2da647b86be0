export interface Translation {
  /** The text that was translated: it counts only while the row still holds it. */
  message: string;
  translation: string;
  fromLang: string;
}

export interface TranslationLogEntry extends Translation {
  toLang: string;
  chatRoomId: string;
  userId: number;
}
