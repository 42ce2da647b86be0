export interface RoleRecord {
  RoleID: number | string;
  RoleName: string | null;
}

/** What the server did with an invitation; some may be new and others there already. */
export interface InvitationAnswer {
  inviteStatus?: number | string;
  invitedUsersInfo?: readonly { displayName: string }[];
  invitedRoles?: readonly { roleName: string }[];
  /** The room's system message about it, as markup. */
  invitedMessage?: string;
  inviteFailedStatus?: number | string;
  failedUsersInfo?: readonly { displayName: string }[];
  failedRoles?: readonly { roleName: string }[];
  error?: { message?: string };
}

/** What the server has answered, for the room and its newcomers. */
export interface InvitationResult {
  response?: string;
  invitedUsers?: readonly unknown[];
  invitedRoles?: readonly unknown[];
}
