import { AppConstants } from '../../src/app/core/constants/app-constants';
import { isRetired, type AccountState, type Person } from './people';

const { loginResponseStatus } = AppConstants;

interface AccountRefusal {
  status: number;
  message: string;
}

const refusals: Readonly<Partial<Record<AccountState, AccountRefusal>>> = {
  pending: {
    status: loginResponseStatus.pendingActivation,
    message: 'The account waits for activation.',
  },
  disabled: { status: loginResponseStatus.disable, message: 'The account is disabled.' },
  discharged: { status: loginResponseStatus.dischargeUser, message: 'The patient was discharged.' },
};

/**
 * Why somebody whom the clinic knows may still not come in, by a sign-in or by a link. A contact whom
 * no patient needs any more may still be asked to look after another one.
 */
export function accountRefusal(person: Person, isAsked = false): AccountRefusal | undefined {
  return refusals[isRetired(person) && !isAsked ? 'disabled' : person.account];
}
