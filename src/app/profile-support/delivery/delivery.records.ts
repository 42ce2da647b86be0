/** One event of a courier's ticket. The lists hold the newest of each ticket. */
export interface DeliveryTicket {
  id: number | string;
  courierTicketNumber: string;
  courierStatus?: string | null;
  /** Seconds since the epoch. */
  courierDateTime?: number | string | null;
  courierTrackingNumber?: string | null;
  /** Percent-encoded. */
  courierTrackingURL?: string | null;
  /** Empty when no signature is asked for. */
  signatureURL?: string | null;
  messageText?: string | null;
  mrn?: string | null;
  firstname?: string | null;
  branch?: string | null;
}

export interface DeliveryReply {
  deliveryData?: DeliveryTicket[] | null;
  totalCount?: number | string;
}
