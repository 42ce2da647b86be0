/**
 * Lets TypeScript accept imports of the library's stylesheets, each giving its text as a default
 * string.
 */
declare module 'fullcalendar/*.css' {
  const text: string;
  export default text;
}
