import { Environment, environmentRecord, ServerSettings } from './environment-record';
// A deployment build puts the file "deployment.settings.json" of the checkout's root in place of
// this example. That file holds the installation's servers and keys and is never committed.
import given from './deployment.settings.example.json';

// The annotation makes the build fail when the file lacks a server.
const settings: ServerSettings = given;

export const environment: Environment = environmentRecord(settings, true);
