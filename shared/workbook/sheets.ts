export interface WorkbookCell {
  readonly v?: string | number | boolean | null
  /** The type: "n" a number, "s" a text, "b" a boolean, "d" an ISO date, "e" an error. By default, the value's own. */
  readonly t?: string
  /** A formula. Only this member makes one: a text that begins with "=" stays a text. */
  readonly f?: string
  /** A number format, such as "0.00%". */
  readonly z?: string
}

export type SheetCell = WorkbookCell | string | number | boolean | null | undefined

export interface WorkbookSheet {
  readonly name: string
  readonly rows: readonly (readonly SheetCell[])[]
}

export interface WorkbookSpec {
  readonly sheets: readonly WorkbookSheet[]
}

// Spreadsheet programs take a file that breaks one of these limits for a damaged one.
export const LONGEST_SHEET_NAME = 31
export const LONGEST_CELL_TEXT = 32_767

export const withoutForbiddenSigns = (name: string) => name.replace(/[\\/?*[\]:\p{Cc}]/gu, ' ')

/** The sheets under names that a workbook admits, no two alike in any case. There is always at least one. */
export function withAdmittedNames(sheets: readonly WorkbookSheet[]): WorkbookSheet[] {
  const used = new Set<string>()
  return (sheets.length > 0 ? sheets : [{ name: '', rows: [] }]).map((sheet) => {
    // An apostrophe may stand anywhere but at the ends.
    const wanted = withoutForbiddenSigns(sheet.name).slice(0, LONGEST_SHEET_NAME).replace(/^'|'$/g, ' ') || 'Sheet1'
    let name = wanted
    for (let number = 2; used.has(name.toLowerCase()); number += 1) {
      const suffix = ` (${number})`
      name = wanted.slice(0, LONGEST_SHEET_NAME - suffix.length) + suffix
    }
    used.add(name.toLowerCase())
    return { ...sheet, name }
  })
}
