import { Service, inject } from '@angular/core';
import { AppConstants } from '../../core/constants/app-constants';
import { isSameId } from '../../core/helpers/ids';
import { Failures } from '../../core/ui/failures';
import { UserClient } from '../clients/user-client';
import type { DuplicateUser } from '../enrolment.records';
import { removeDeletedUsers } from './duplicate-rules';
import { isSuccess } from './invitation';

/** The account that has to go before its owner is invited. */
@Service()
export class EarlierAccount {
  private readonly failures = inject(Failures);
  private readonly users = inject(UserClient);

  /**
   * Whether it is gone; nothing if nobody can tell. Where the answer to a first try was lost, the
   * second finds nobody to delete. So no refusal is believed without a look.
   */
  async delete(user: DuplicateUser): Promise<boolean | undefined> {
    const reply = await this.failures.answerOf(this.users.deleteUser(user));
    return reply && (isSuccess(reply) || this.isGone(user));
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
