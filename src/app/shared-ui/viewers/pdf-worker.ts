/// <reference lib="webworker" />
// Reads PDFs beside the page. As a file of the build it always fits the app's own half of the reader.
import 'pdfjs-dist/legacy/build/pdf.worker.min.mjs';
