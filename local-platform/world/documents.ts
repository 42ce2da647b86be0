/*
 * Seeds the demo's signature requests, one in each state, dated back from the moment of the call.
 */
import { daysAgo } from './clock';

export interface SignatureRequest {
  id: number;
  name: string;
  state: 'pending' | 'signed' | 'archived';
  /**
   * Refers to ids in `demoPeople`. In the seeds the patient is among them, and request 3002 also
   * lists the patient's caregiver, 71.
   */
  userIds: number[];
  patientId: number;
  createdOn: number;
}

export function demoSignatureRequests(): SignatureRequest[] {
  return [
    {
      id: 3001,
      name: 'Consent to home infusion',
      state: 'pending',
      userIds: [34, 61],
      patientId: 61,
      createdOn: daysAgo(1),
    },
    {
      id: 3002,
      name: 'Plan of treatment',
      state: 'signed',
      userIds: [34, 36, 62, 71],
      patientId: 62,
      createdOn: daysAgo(4),
    },
    {
      id: 3003,
      name: 'Delivery receipt',
      state: 'archived',
      userIds: [34, 61],
      patientId: 61,
      createdOn: daysAgo(20),
    },
  ];
}
