// For the imports by the file's former name, until they have the new one.
export * from './short-date-time';
