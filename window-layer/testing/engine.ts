import { spawnSync } from 'node:child_process'

/** From 2.52 on, the engine asks nobody about pictures within a field, and never again for a module that it could not get. */
export const isNewEngine = spawnSync('pkg-config', ['--atleast-version=2.52', 'webkit2gtk-4.1']).status === 0
