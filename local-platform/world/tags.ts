import { AppConstants } from '../../src/app/core/constants/app-constants';

/** A word by which staff find messages again. */
export interface Tag {
  id: number;
  name: string;
  /** Who may use it, one of `AppConstants.tagUserTypes`. */
  userType: string;
  bgColor: string;
  /** JSON text: whether it needs a patient or an approval, and goes to the patient's record. */
  meta?: string;
}

const { patientFacing, staffFacing, staffPatientFacing } = AppConstants.tagUserTypes;

/** What staff sort their messages by. */
export const demoTags: Tag[] = [
  { id: 401, name: 'Delivery', userType: staffPatientFacing, bgColor: '#e6f0f2' },
  { id: 402, name: 'Line care', userType: staffFacing, bgColor: '#e3f1e8' },
  { id: 403, name: 'Pump', userType: staffPatientFacing, bgColor: '#fdf0dd' },
  { id: 404, name: 'Refill', userType: patientFacing, bgColor: '#ece6f5' },
  { id: 405, name: 'Waiting for the doctor', userType: staffFacing, bgColor: '#fbe5e3' },
  {
    id: 406,
    name: 'Progress note',
    userType: staffFacing,
    bgColor: '#e2ebf8',
    meta: JSON.stringify({ patientFacing: true, enableIntegration: true }),
  },
  {
    id: 407,
    name: 'Order change',
    userType: staffFacing,
    bgColor: '#f6e6ef',
    meta: JSON.stringify({ patientFacing: true, approvalRequired: true }),
  },
];
