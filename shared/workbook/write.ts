import type { WorkbookSpec } from './sheets'

/** The bytes of an .xlsx file. The writer is loaded on first use, since few pages ever export. */
export async function writeWorkbookBytes(spec: WorkbookSpec): Promise<Uint8Array> {
  const { xlsxBytes } = await import('./xlsx')
  return xlsxBytes(spec)
}
