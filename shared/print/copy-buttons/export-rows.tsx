import { DropdownMenuItem, DropdownMenuSeparator } from '@quendal/design-system/dropdown-menu'
import type { ExportFormat } from '../export/formats/export-format'
import type { PrepareBlock } from '../markdown/print-form'
import { downloadFormats, type ExportedText, isForPrograms, print, saveAs, tableSaver } from './run-export'
import type { Drawing } from './with-pictures'

interface ExportRowsProps {
  readonly read: () => ExportedText
  readonly label: string
  readonly renderBlock: PrepareBlock
  readonly toPng: Drawing['toPng'] | undefined
}

/** The ways to take a text out of the application. */
export function ExportRows({ read, label, renderBlock, toPng }: ExportRowsProps) {
  const exported = read()
  const drawing = toPng && { renderBlock, toPng }
  const saveTables = tableSaver(exported, label)
  const formats = downloadFormats(exported)
  const row = (format: ExportFormat) => (
    <DropdownMenuItem key={format.id} onSelect={() => void saveAs(exported, format, label, drawing)}>
      {format.label}
    </DropdownMenuItem>
  )
  return (
    <>
      {exported.isMarkdown && (
        <>
          <DropdownMenuItem onSelect={() => void print(exported, renderBlock)}>Print</DropdownMenuItem>
          <DropdownMenuSeparator />
        </>
      )}
      {formats.filter((format) => !isForPrograms(format)).map(row)}
      {saveTables && <DropdownMenuItem onSelect={() => void saveTables()}>Tables as Excel workbook</DropdownMenuItem>}
      {formats.filter(isForPrograms).map(row)}
    </>
  )
}
