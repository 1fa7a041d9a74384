import { writeFile } from 'node:fs/promises'

/** Opens the address in a browser, and ends when that was told of it. */
export type OpenBrowser = (address: string) => Promise<void>

/**
 * The system's opener, unless a test run with a browser of its own names a file for the address. That gives nothing
 * away: the address has the challenge in it, never the verifier.
 */
export function openBrowserFor(systemOpener: OpenBrowser, env: NodeJS.ProcessEnv): OpenBrowser {
  const file = env.COMPANY_APP_TEST_AUTHORIZE_FILE
  return file ? (address) => writeFile(file, address) : systemOpener
}
