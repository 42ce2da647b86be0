export interface BackButtonTexts {
  back: string;
  closing: string;
  title: string;
  useToolbar: string;
}

/** Text of 16 pixels and more keeps phones from zooming in when a field is tapped. */
export const learningPageStyle = (buttonColor: string) => `
  body, input, textarea, select {
    font-size: 16px !important;
    -webkit-text-size-adjust: none !important;
    text-size-adjust: none !important;
  }
  input, textarea, select { -webkit-appearance: none; appearance: none; }
  #tlms-back-button {
    position: fixed;
    top: 10px;
    left: 10px;
    z-index: 2147483647;
    min-width: 120px;
    min-height: 48px;
    padding: 8px 16px;
    border: 0;
    border-radius: 8px;
    background: ${buttonColor};
    color: #ffffff;
    font: bold 16px system-ui, sans-serif;
  }
  #tlms-back-button:active { filter: brightness(0.8); }
`;

/**
 * Runs in the shown page, which gets it as text: it may use nothing from around it. The app closes
 * the page when it finds the request in the page's store; the other ways out are for pages that it
 * no longer looks at.
 */
export function addBackButton(texts: BackButtonTexts, closeRequest: string): void {
  const askApp = (isAsked: boolean) => localStorage.setItem(closeRequest, isAsked ? 'true' : '');
  const leave = () => {
    askApp(true);
    if (window.parent !== window) window.parent.postMessage({ type: 'CLOSE_TLMS_BROWSER' }, '*');
    setTimeout(() => window.close(), 100);
    const { cordova } = window as { cordova?: { InAppBrowser?: { close?: () => void } } };
    cordova?.InAppBrowser?.close?.();
    // Not before the app has looked: the page before this one may have another store.
    if (history.length > 1) setTimeout(() => history.back(), 2500);
  };
  const attempt = (action: () => void) => {
    try {
      action();
      return true;
    } catch {
      return false;
    }
  };

  if (document.getElementById('tlms-back-button')) return;
  // Left over when the user took the toolbar's way out right after this one.
  attempt(() => askApp(false));
  const button = document.createElement('button');
  button.id = 'tlms-back-button';
  button.type = 'button';
  button.textContent = texts.back;
  button.title = texts.title;
  button.addEventListener('click', (event) => {
    event.preventDefault();
    event.stopPropagation();
    button.textContent = texts.closing;
    button.style.opacity = '0.7';
    if (attempt(leave)) return;
    attempt(() => askApp(true));
    setTimeout(() => {
      button.textContent = texts.back;
      button.style.opacity = '1';
      alert(texts.useToolbar);
    }, 1000);
  });
  document.body.append(button);
}
