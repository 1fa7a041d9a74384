import type { AppletRecord, AppletReport } from '@quendal/applets/contract'
import {
  readOrEnsureStoredCss,
  STORED_CODE_OF_KIND,
  type StoredCssRow,
  type StoredCssSource,
} from '@quendal/code-runtime/stored-css'
import { globalSlot } from '@quendal/kit/global-slot'
import { scopeCssRules } from './scope-css-rules'

/** The sheet that was compiled when the applet was saved. */
interface AppletSheetRow extends StoredCssRow {
  readonly css: string
}

export type AppletSheetSource = StoredCssSource<AppletSheetRow>

export interface AppletSheet {
  /** Null while it is looked up, and where there is none. */
  row: AppletSheetRow | null
  /** Settles when the search has ended, whatever it found. */
  readonly ready: Promise<void>
}

/** How the page came to the styles of its applets, for whoever looks into a slow one. */
export const styleCounts = () =>
  globalSlot('quendal.applets.style-counts', () => ({ read: 0, ensured: 0, missed: 0, compiledOnDemand: 0 }))

const SHEET_ATTRIBUTE = 'data-orvek-stored-css-row'
const sheets = new WeakMap<AppletRecord['files'], AppletSheet>()
const installed = new WeakSet<AppletSheetRow>()

/** Stays for the life of the page: the next mount of the applet needs it again. */
function install(page: Document, row: AppletSheetRow): void {
  if (installed.has(row)) return
  installed.add(row)
  const style = page.createElement('style')
  style.setAttribute(SHEET_ATTRIBUTE, '')
  style.textContent = scopeCssRules(row.css)
  page.head.append(style)
}

interface SheetContext {
  readonly where: string
  report(report: AppletReport): void
}

/** The stored sheet of an applet. All mounts of the same files share one. */
export function appletStoredCss(
  { files, entry }: Pick<AppletRecord, 'files' | 'entry'>,
  source: AppletSheetSource | undefined,
  { where, report }: SheetContext,
): AppletSheet {
  const known = sheets.get(files)
  if (known) return known

  async function find(port: AppletSheetSource): Promise<void> {
    let wasRead = false
    const row = await readOrEnsureStoredCss(STORED_CODE_OF_KIND.applet(files, entry), {
      async read(key) {
        const found = await port.read(key)
        wasRead = Boolean(found)
        return found
      },
      ensure: (code) => port.ensure(code),
      onMiss(key, error) {
        port.onMiss?.(key, error)
        console.warn(
          `[applets] no stored CSS for ${where} (${key.slice(0, 12)}): ${error.message}; classes compile in the browser.`,
        )
        const message = `This page's styles were not compiled at save; they are drawn in the browser instead (${error.message}).`
        report({ code: 'stored_css_missing', message, retryable: false, where })
      },
    })
    styleCounts()[row ? (wasRead ? 'read' : 'ensured') : 'missed'] += 1
    if (!row) return
    sheet.row = row
    install(document, row)
  }
  const sheet: AppletSheet = { row: null, ready: source ? Promise.resolve(source).then(find) : Promise.resolve() }
  sheets.set(files, sheet)
  return sheet
}
