import { sha256Of } from '@quendal/kit/sha-256'

/** The texts of one stored thing, in a fixed order. */
export type StoredCode = readonly (string | null)[]

/** Stands between the files of an applet. */
export const STORED_CODE_PART_MARKER = '\n/*orvek-stored-code-part*/\n'

type Column = string | null | undefined

const columns = (...texts: readonly Column[]): StoredCode => texts.map((text) => text ?? null)

/** Which texts of a stored thing decide its style sheet. */
export const STORED_CODE_OF_KIND = {
  kindComponent: (row: { readonly component_source?: Column; readonly props_transform?: Column }) =>
    columns(row.component_source, row.props_transform),

  toolUi: (row: {
    readonly inline_code?: Column
    readonly overlay_code?: Column
    readonly utility_code?: Column
    readonly header_extras_code?: Column
    readonly header_subtitle_code?: Column
  }) => columns(row.inline_code, row.overlay_code, row.utility_code, row.header_extras_code, row.header_subtitle_code),

  applet: (files: Readonly<Record<string, string>>, entry: string): StoredCode => {
    const texts = Object.keys(files)
      .toSorted()
      .map((name) => files[name])
    return [texts.filter(Boolean).join(STORED_CODE_PART_MARKER), entry]
  },
} as const

/** The name under which the platform keeps the style sheet of this code. */
export const contentKeyOf = (code: StoredCode): Promise<string> => sha256Of(JSON.stringify(code))
