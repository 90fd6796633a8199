// Lets the app run scripts in this page and receive its messages when it shows the page in a browser's frame. On
// phones, the web view can do both without the page's help.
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

  // Links to other sites and apps aren't followed here: the app decides whether to open them.
  navigation.addEventListener('navigate', (event) => {
    const { url } = event.destination;
    if (new URL(url).origin === location.origin || !event.cancelable) return;
    event.preventDefault();
    tell({ leaves: url });
  });
})();
