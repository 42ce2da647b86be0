/** Where the servers are when everything runs on this machine. */
export const environment = { production: false };
