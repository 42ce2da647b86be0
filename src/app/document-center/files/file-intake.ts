import { Service, computed, inject } from '@angular/core';
import { messageSettings } from '../../core/config/message-settings';
import { ServerConfigService } from '../../core/server-config/server-config-service';
import { CommonService } from '../../core/ui/common-service';
import { decodedName, problemOfFile, type PickedFile, type Problem } from './file-rules';

const refusalId = 'refused-input';

/** Lets picked files in, or tells the user why not. */
@Service()
export class FileIntake {
  private readonly common = inject(CommonService);
  private readonly config = inject(ServerConfigService);

  readonly allowedFileTypes = computed<readonly string[]>(
    () =>
      this.config.appConfig()?.configurations?.allowedFileFormat ??
      messageSettings.allowedFileFormat,
  );

  accept(files: readonly File[], first: 'size' | 'format'): PickedFile[] {
    return files
      .filter((file) => !this.refuses(problemOfFile(file, this.allowedFileTypes(), first)))
      .map((file) => ({
        e: file,
        name: decodedName(file),
        size: file.size,
        type: file.type,
        extension: this.common.getFileType(file.type),
      }));
  }

  /** True when there is a problem, which the user then sees. */
  refuses(problem: Problem | undefined): boolean {
    if (!problem) return false;
    this.common.showMessage(problem.key, { id: refusalId, params: problem.params ?? {} });
    return true;
  }

  /** Once the user sees to it: the message would stay, and lie over what comes next. */
  closeRefusals(): void {
    this.common.dismissPopover(refusalId);
  }
}

/** The files of an input's change event. The input is emptied, so that it takes them again. */
export function takeFiles(input: HTMLInputElement): File[] {
  const files = Array.from(input.files ?? []);
  input.value = '';
  return files;
}
