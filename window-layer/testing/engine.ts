import { spawnSync } from 'node:child_process'

/** Some things have changed with a version of the engine, and a test expects of each what it does. */
export const isEngineFrom = (version: string): boolean =>
  spawnSync('pkg-config', [`--atleast-version=${version}`, 'webkit2gtk-4.1']).status === 0
