// `npm start`: the stand-in server and the app with live reload, side by side.
import { createServer } from 'vite';
import { startStandIn } from '../server/stand_in.ts';

const port = Number(process.env.PORT ?? 5173);
const serverPort = Number(process.env.SERVER_PORT ?? port + 1000);
process.env.SERVER_PORT = String(serverPort);

await startStandIn({ port: serverPort, origin: `http://localhost:${port}` });
const vite = await createServer({ mode: 'standin', server: { port, strictPort: true }, logLevel: 'warn' });
await vite.listen();
console.log(`澄屿坊: http://localhost:${port}
Any phone number signs in; its SMS code appears here. 13800138000 and 13900139000 are residents with some history.`);
