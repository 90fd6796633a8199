// In a phone's web view the app can run scripts and hear messages by itself. In a browser's frame the page has to help.
(() => {
  const app = location.ancestorOrigins?.[0];
  if (!app) return;
  const tell = (message) => parent.postMessage(message, app);
  window.FlutterBridge = { postMessage: (text) => tell({ channel: text }) };

  addEventListener('message', async ({ source, origin, data }) => {
    if (source !== parent || origin !== app || !data?.script) return;
    try {
      // biome-ignore lint/security/noGlobalEval: running the app's scripts is what this file is for
      const value = await globalThis.eval(data.script);
      tell({ ran: data.ran, value: value === undefined ? null : JSON.parse(JSON.stringify(value)) });
    } catch (error) {
      tell({ ran: data.ran, failure: String(error) });
    }
  });
  addEventListener('load', () => tell({ loaded: { title: document.title } }));

  // Another site, or another app: that is for the app to decide.
  navigation.addEventListener('navigate', (event) => {
    const { url } = event.destination;
    if (new URL(url).origin === location.origin || !event.cancelable) return;
    event.preventDefault();
    tell({ leaves: url });
  });
})();
