import { Service, inject, signal } from '@angular/core';
import { Observable, ObservableInput, Subject, finalize, from, takeUntil } from 'rxjs';
import { storageKeys } from '../../core/constants/storage-keys';
import { isBlank, isPresent } from '../../core/helpers/blank';
import { hasOktaFlow } from '../../core/session/okta-flow';
import { BusyOverlay } from '../../core/state/busy-overlay';

/**
 * - username: who are you?
 * - password: the password, a one-time code or both
 * - widget: the identity service wants to know more, and asks in its own widget
 * - redirect: the user signs in at an identity provider
 * - returned: the user is back from there, and the server asks the provider who it was
 * - partnerLaunch: a partner system opened the app and is asked to vouch for the user
 */
export type LoginStep =
  'username' | 'password' | 'widget' | 'redirect' | 'returned' | 'partnerLaunch';

export type LoginField = 'username' | 'password' | 'code';

export interface LoginProblem {
  /** A translation key or a finished text; markup is allowed. */
  text: string;
  /** Without a field the problem is one of the whole sign-in. */
  field?: LoginField;
}

/**
 * What the login page shows and the user has typed. Every way to sign in reads it, and tells here
 * why it came to nothing.
 */
@Service()
export class LoginForm {
  private readonly overlay = inject(BusyOverlay);

  readonly step = signal<LoginStep>('username');
  readonly username = signal('');
  readonly password = signal('');
  readonly rememberMe = signal(false);
  readonly problem = signal<LoginProblem | undefined>(undefined);

  /** Whoever is known at the identity service signs in there, through its widget. */
  readonly oktaLoginFlow = signal(false);
  /** The identity service is on for the user's mail domain. */
  readonly oktaEnabled = signal(false);
  /** The user is known there. */
  readonly oktaLogin = signal(false);
  /** The user is not known there yet; this sign-in moves the account. */
  readonly showIdmMigrationLoader = signal(false);

  /** The phone can keep a password behind a fingerprint or a face. */
  readonly isTouchIdAvailable = signal(false);
  /** This sign-in began with a fingerprint or a face. */
  readonly isTouchIdLogin = signal(false);

  /**
   * The user has gone back, doesn't wait any longer, or has left the page. Whatever signs them in ends
   * with this: what came later would find the name and password of the next person.
   */
  readonly calledOff = new Subject<void>();

  constructor() {
    this.overlay.givenUp.subscribe(this.calledOff);
  }

  /** As a newly opened page has it. */
  reset(): void {
    const remembered = localStorage.getItem(storageKeys.rememberUsername);
    this.step.set('username');
    this.username.set(isPresent(remembered) ? remembered : '');
    this.password.set('');
    this.rememberMe.set(isPresent(remembered));
    this.problem.set(undefined);
    this.oktaLoginFlow.set(hasOktaFlow);
    this.oktaEnabled.set(false);
    this.oktaLogin.set(false);
    this.showIdmMigrationLoader.set(false);
    this.isTouchIdLogin.set(false);
  }

  /** The phone does not know it yet, even where biometry had filled the field. */
  typePassword(password: string): void {
    this.password.set(password);
    this.isTouchIdLogin.set(false);
  }

  refuse(text: string, field?: LoginField): void {
    this.problem.set({ text, field });
  }

  /** A server in trouble may answer with nothing at all, and the user has to try again. */
  isAnswer<T>(reply: T | null): reply is T {
    if (reply === null) this.refuse('ERROR_MESSAGES.SOMETHING_WENT_WRONG');
    return reply !== null;
  }

  /** A sign-in elsewhere has come to nothing: the user may try again, or another way. */
  fail(text: string): void {
    this.step.set('username');
    this.refuse(text);
  }

  /** For what the user waits for that isn't a request. Nothing comes of it once they call it off. */
  waitFor<T>(work: ObservableInput<T>): Observable<T> {
    return from(work).pipe(takeUntil(this.calledOff), finalize(this.overlay.begin()));
  }

  /** The text of the present problem, when it is one of this field, or with no field of none. */
  problemOf(field?: LoginField): string {
    const problem = this.problem();
    return problem && problem.field === field ? problem.text : '';
  }

  checkEmail(): boolean {
    if (!isBlank(this.username())) return true;
    this.refuse('VALIDATION_MESSAGES.USERNAME_REQUIRED', 'username');
    return false;
  }

  checkPassword(): boolean {
    if (!isBlank(this.password())) return true;
    this.refuse('VALIDATION_MESSAGES.PASSWORD_REQUIRED', 'password');
    return false;
  }

  /** A name that is no mail address counts whole. */
  getEmailDomain(): string {
    return this.username().split('@').at(-1) ?? '';
  }

  /** Remembers the user name on this device, or forgets it, as the user wishes. */
  manageUsernamePersistence(): void {
    if (!this.rememberMe()) localStorage.removeItem(storageKeys.rememberUsername);
    else if (isPresent(this.username())) {
      localStorage.setItem(storageKeys.rememberUsername, this.username());
    }
  }
}
