import { Service, inject } from '@angular/core';
import { takeEarlyAnswer } from '../helpers/early-answer';
import { SharedService } from '../state/shared-service';

export type TextParams = Readonly<Record<string, unknown>>;
interface TextTree {
  [key: string]: string | TextTree;
}

const allTexts = 'assets/i18n/en.json';
const startTexts = 'assets/i18n/en.start.json';

/** The app's start waits for its texts, so a request that hangs must end. */
const timeoutMs = 20_000;
const pauseMs = 1000;

/**
 * The app's own texts by key. They are there before the screen that shows them and never change
 * afterwards, so reading them needs no waiting and no signal.
 */
@Service()
export class TextService {
  private readonly shared = inject(SharedService);
  private readonly texts = new Map<string, string>();
  private loading?: Promise<void>;

  /** What the login page and the frame around it need. Without texts the app shows their keys. */
  async loadStartTexts(): Promise<void> {
    const texts = await fetchTexts(startTexts);
    if (texts) this.use(texts);
  }

  /** All texts, awaited before any area shows. Fetched once; after a failure the next call retries. */
  load(): Promise<void> {
    return (this.loading ??= fetchTexts(allTexts).then((texts) => {
      if (texts) this.use(texts);
      else this.loading = undefined;
    }));
  }

  use(texts: TextTree): void {
    this.add(texts, '');
    this.shared.patientLabel.set(this.translate('GENERAL.PATIENT'));
    this.shared.caregiverLabel.set(this.translate('GENERAL.CAREGIVER'));
  }

  /** The text of a key such as "BUTTONS.SAVE"; what is no key comes back unchanged. */
  translate(key: string | null | undefined, params?: TextParams): string {
    const text = this.texts.get(key ?? '') ?? key ?? '';
    if (!params) return text;
    return text.replace(/\{\{\s*(\w+)\s*\}\}/g, (placeholder, name: string) => {
      const value = Object.hasOwn(params, name) ? params[name] : undefined;
      return value === undefined || value === null ? placeholder : String(value);
    });
  }

  private add(tree: TextTree, group: string): void {
    for (const [name, value] of Object.entries(tree)) {
      if (typeof value === 'string') this.texts.set(group + name, value);
      else this.add(value, `${group}${name}.`);
    }
  }
}

/**
 * The file keeps its name from build to build, so the browser has to ask whether its copy is still
 * good. Without a network that copy is better than none. Where there is none, a moment's trouble on
 * the line must not leave the whole app without words.
 */
async function fetchTexts(file: string): Promise<TextTree | undefined> {
  for (const cache of ['no-cache', 'force-cache', 'reload'] as const) {
    if (cache === 'reload') await new Promise((resolve) => setTimeout(resolve, pauseMs));
    try {
      const signal = AbortSignal.timeout(timeoutMs);
      const options = { cache, signal, credentials: 'omit' } as const;
      const answer = await (takeEarlyAnswer(file) ?? fetch(file, options));
      if (answer.ok) return (await answer.json()) as TextTree;
    } catch {
      // Next try.
    }
  }
  return undefined;
}
