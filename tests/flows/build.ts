import { build } from 'vite';

/** The flows drive what ships: the production build, made once for all of them. */
export default () => build({ mode: 'standin', logLevel: 'warn' });
