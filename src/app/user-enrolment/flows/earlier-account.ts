import { Service, inject } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { AppConstants } from '../../core/constants/app-constants';
import { isSameId } from '../../core/helpers/ids';
import { isUnanswered } from '../../core/http/request-failure';
import { Attempts } from '../../core/ui/attempts';
import { Failures } from '../../core/ui/failures';
import { UserClient } from '../clients/user-client';
import type { DuplicateUser } from '../enrolment.records';
import { removeDeletedUsers } from './duplicate-rules';
import { isSuccess } from './invitation';

/** The account that has to go before its owner is invited. */
@Service()
export class EarlierAccount {
  private readonly attempts = inject(Attempts);
  private readonly failures = inject(Failures);
  private readonly users = inject(UserClient);

  /**
   * Whether it is gone; nothing if nobody can tell. Where the answer to a first try was lost, the
   * second finds nobody to delete. So no failure is believed without a look.
   */
  async delete(user: DuplicateUser): Promise<boolean | undefined> {
    const attempt = this.attempts.current();
    try {
      const reply = await firstValueFrom(this.users.deleteUser(user));
      return isSuccess(reply) || (await this.isGone(user));
    } catch (error) {
      if (!isUnanswered(error)) {
        this.failures.tell(error, attempt);
        return undefined;
      }
      const isGone = await this.isGone(user);
      if (isGone === false) this.failures.show(undefined, attempt);
      return isGone || undefined;
    }
  }

  private async isGone(user: DuplicateUser): Promise<boolean | undefined> {
    const { userid, username, firstname, lastname } = user;
    const reply = await this.failures.answerOf(
      this.users.checkPatientForCaregiver({
        ...{ firstname, lastname, email: username },
        operation: AppConstants.operationCheck,
        inviteChecking: true,
      }),
    );
    if (!reply) return undefined;
    const left = removeDeletedUsers(reply.data?.usersList);
    return !reply.userExist || !left.some((one) => isSameId(one.userid, userid));
  }
}
