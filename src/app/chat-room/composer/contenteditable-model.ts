import { Directive, ElementRef, effect, inject, input, model } from '@angular/core';

/** Binds the content of an editable element both ways. What is pasted comes in as plain text. */
@Directive({
  selector: '[contenteditableModel]',
  host: {
    '(input)': 'emit()',
    '(blur)': 'emit()',
    '(keyup)': 'emit()',
    '(paste)': 'paste($event)',
    // A picture dragged from a message would bring its address, and the session token in it.
    '(drop)': '$event.preventDefault()',
  },
})
export class ContenteditableModel {
  /** As markup it is written into the page as it is, so it must be clean. */
  readonly contenteditableModel = model('');
  readonly contenteditableHtml = input(false);

  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  /** What the element held when it was last in step with the model. */
  private known = '';

  constructor() {
    effect(() => {
      const value = this.contenteditableModel();
      // Writing what is there already would move the caret.
      if (value !== this.element[this.content]) this.replace(value);
      this.known = this.element[this.content];
    });
  }

  /**
   * Not when nothing was typed: the model may be newer than the element, which a tab in the background
   * draws late, and a key that leads back to the tab would undo what was written in another one.
   */
  protected emit(): void {
    const content = this.element[this.content];
    if (content === this.known) return;
    this.known = content;
    this.contenteditableModel.set(content);
  }

  private replace(value: string): void {
    this.element[this.content] = value;
    if (document.activeElement !== this.element) return;
    // Whoever goes on writing does so behind it.
    document.getSelection()?.selectAllChildren(this.element);
    document.getSelection()?.collapseToEnd();
  }

  protected paste(event: ClipboardEvent): void {
    event.preventDefault();
    const text = event.clipboardData?.getData('text/plain');
    if (!text) return;
    const node = document.createTextNode(text);
    const selection = document.getSelection();
    if (selection?.rangeCount && this.element.contains(selection.anchorNode)) {
      const range = selection.getRangeAt(0);
      range.deleteContents();
      range.insertNode(node);
      selection.collapse(node, text.length);
    } else {
      this.element.append(node);
    }
    this.emit();
  }

  private get content(): 'innerHTML' | 'innerText' {
    return this.contenteditableHtml() ? 'innerHTML' : 'innerText';
  }
}
