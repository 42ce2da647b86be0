/** Where builds lie; DIST names another place than the usual one. */
export const appBuild = process.env.DIST ?? 'dist';
/** Not inside the other, which is emptied at each build. */
export const galleryBuild = `${appBuild}-gallery`;
export const emptyAppBuild = `${appBuild}-empty-app`;
/** Reports and traces. Runs with a build of their own leave each other's alone. */
export const testResults = process.env.DIST ? `${appBuild}-test-results` : 'test-results';
