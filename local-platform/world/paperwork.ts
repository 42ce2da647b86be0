/*
 * Seeds the paperwork of the demo: form entries and signature requests, both tied to people by id
 * and dated back from the call. Each call builds new arrays, so changes to one result do not reach
 * the next.
 */
import { daysAgo } from './clock';

export interface FormEntry {
  id: number;
  name: string;
  state: 'pending' | 'completed' | 'archived' | 'draft';
  /** Who sees it in the form center. */
  userIds: number[];
  patientId: number;
  sent: number;
}

export interface SignatureRequest {
  id: number;
  name: string;
  state: 'pending' | 'signed' | 'archived';
  userIds: number[];
  patientId: number;
  createdOn: number;
}

/**
 * Covers pending, draft and completed; no entry starts out archived.
 */
export function demoForms(): FormEntry[] {
  return [
    {
      id: 2001,
      name: 'Weekly symptom check',
      state: 'pending',
      userIds: [34, 61],
      patientId: 61,
      sent: daysAgo(1),
    },
    {
      id: 2002,
      name: 'Catheter site assessment',
      state: 'draft',
      userIds: [34],
      patientId: 62,
      sent: daysAgo(2),
    },
    {
      id: 2003,
      name: 'Supply count',
      state: 'pending',
      userIds: [35, 62, 71],
      patientId: 62,
      sent: daysAgo(3),
    },
    {
      id: 2004,
      name: 'Home safety checklist',
      state: 'completed',
      userIds: [34, 35, 61],
      patientId: 61,
      sent: daysAgo(9),
    },
  ];
}

/**
 * One request for each state. The ids must exist in `demoPeople`; 3002 involves two staff members,
 * patient 62 and the caregiver 71.
 */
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
