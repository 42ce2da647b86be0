import { Service } from '@angular/core';
import { registerPlugin } from '@capacitor/core';

interface DocumentScannerPlugin {
  scanDocument(options: {
    responseType: 'base64';
    maxNumDocuments: number;
  }): Promise<{ status?: string; scannedImages?: string[] }>;
}

/** The phone's document scanner, which finds a sheet's edges and straightens it. */
@Service()
export class DeviceScanner {
  private readonly plugin = registerPlugin<DocumentScannerPlugin>('DocumentScanner');

  /** The pages as base64 JPEG data; none when the user backs out. Throws when the scan fails. */
  async scan(maxPages: number): Promise<string[]> {
    const { status, scannedImages = [] } = await this.plugin.scanDocument({
      responseType: 'base64',
      maxNumDocuments: maxPages,
    });
    return status === 'success' ? scannedImages : [];
  }
}
