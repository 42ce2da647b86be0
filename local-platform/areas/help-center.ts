/*
 * Stands in for the help center's widget with a small script served to the app. The script takes
 * the account and the waiting listeners from window._elev, puts the widget in its place, and then
 * calls those who waited for 'load'. The app must call enable before open does anything, and must
 * have given the user's groups, which open joins into the panel's data.
 */
import type { Area } from '../area';
import { outsideScript } from '../server/outside-script';

/** It opens, and knows no articles. */
const script = `(() => {
  const { account_id: account, q: waiting } = window._elev;
  const panel = document.createElement('aside');
  panel.id = 'help-center';
  panel.style.cssText = 'position: fixed; right: 16px; bottom: 16px; z-index: 50000; width: 300px;' +
    'padding: 20px; border-radius: 12px; background: white; color: #16282e;' +
    'font: 16px/1.5 system-ui; box-shadow: 0 8px 32px rgb(0 0 0 / 25%)';
  const told = {};
  const widget = {
    setSettings: (settings) => Object.assign(told, settings),
    setUser: (user) => Object.assign(told, user),
    enable: () => { told.isEnabled = true; },
    open: () => {
      if (!told.isEnabled) return;
      panel.innerHTML = '<b>Help center</b><p></p><button type="button">Close</button>';
      panel.children[0].style.color = told.main_color;
      panel.children[1].textContent = 'The help center opens here.';
      panel.dataset.told = told.groups.join(', ') + ' of ' + account;
      panel.children[2].onclick = widget.close;
      document.body.append(panel);
    },
    close: () => panel.remove(),
  };
  window._elev = widget;
  waiting.filter(([event]) => event === 'load').forEach(([, listener]) => listener(widget));
})();
`;

export const helpCenter: Area = { routes: [outsideScript('help', 'widget.js', script)] };
