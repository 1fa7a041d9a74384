import { writeFile } from 'node:fs/promises'

/** Ends once the address has been handed over. */
export type OpenBrowser = (address: string) => Promise<void>

/**
 * The system's opener, unless a test run with a browser of its own names a file for the address. That gives nothing
 * away: the address holds the challenge, never the verifier.
 */
export function openBrowserFor(systemOpener: OpenBrowser, env: NodeJS.ProcessEnv): OpenBrowser {
  const file = env.COMPANY_APP_TEST_AUTHORIZE_FILE
  return file ? (address) => writeFile(file, address) : systemOpener
}
