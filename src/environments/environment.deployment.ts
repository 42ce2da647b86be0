/** Where the servers are in a deployment. */
export const environment = { production: true };
