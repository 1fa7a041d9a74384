import { join } from 'node:path'
import { shellQuoted } from '@quendal/kit/shell-quoted'
import type { BrowserSettings } from '../wire/browser'

/** The value of `COMPANY_APP_BROWSER` that makes the plain browser of a built host folder the system browser. */
export const browserCommand = (hostFolder: string, settings: BrowserSettings) =>
  ['gjs', '-m', join(hostFolder, 'browser.js'), JSON.stringify(settings)].map(shellQuoted).join(' ')
