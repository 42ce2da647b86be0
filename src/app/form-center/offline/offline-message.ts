import { isTrueValue } from '../../core/helpers/blank';
import { decodeOrKeep } from '../../core/helpers/decode-percent';

/** What a downloaded page tells the app. */
export interface OfflineFormMessage {
  formData?: unknown[];
  eSignatureLogs: string;
  manualSave: boolean;
  formLoaded: boolean;
  /** Of the app's own script in the page: the user has just put something in. */
  hasNewInput: boolean;
}

type Fields = Record<string, unknown>;

export function readOfflineMessage(data: unknown): OfflineFormMessage {
  const fields = typeof data === 'string' ? urlEncodedStringToJson(data) : (Object(data) as Fields);
  const { formData, eSignatureLogs, manualSave, formLoaded, hasNewInput } = fields;
  return {
    formData: formData && typeof formData === 'object' ? Object.values(formData) : undefined,
    eSignatureLogs: String(eSignatureLogs ?? ''),
    manualSave: isTrueValue(manualSave),
    formLoaded: isTrueValue(formLoaded),
    hasNewInput: isTrueValue(hasNewInput),
  };
}

/** Its records have no prototype, so that a key such as "__proto__" is a key like any other. */
export function urlEncodedStringToJson(text: string): Fields {
  const root = Object.create(null) as Fields;
  for (const pair of text.split('&').filter(Boolean)) {
    const [key, ...rest] = pair.split('=');
    const value = decodeOrKeep(rest.join('=').replaceAll('+', ' '));
    const path = decodeOrKeep(key).replaceAll(']', '').split('[');
    const name = path.pop() ?? '';
    const record = path.reduce((outer, level) => {
      const inner = outer[level];
      if (typeof inner !== 'object' || Array.isArray(inner)) outer[level] = Object.create(null);
      return outer[level] as Fields;
    }, root);
    record[name] = name in record ? [record[name], value].flat() : value;
  }
  return root;
}
