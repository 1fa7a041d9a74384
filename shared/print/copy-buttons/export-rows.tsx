import { DropdownMenuItem, DropdownMenuSeparator } from '@quendal/design-system/dropdown-menu'
import { wasKeyPressedLast } from '@quendal/design-system/input-mode/keyboard-focus'
import type { ArtifactsInWords } from '@quendal/rich-content/artifacts/in-words'
import { useEffect } from 'react'
import type { ExportFormat } from '../export/formats/export-format'
import type { PrepareBlock } from '../markdown/print-form'
import { downloadFormats, isForPrograms, print, type ShownText, saveAs, tableSaver } from './run-export'
import type { Drawing } from './with-pictures'

export interface ExportRowsProps {
  readonly read: () => ShownText
  readonly inWords: ArtifactsInWords
  readonly label: string
  readonly renderBlock: PrepareBlock
  readonly toPng: Drawing['toPng'] | undefined
}

/** The first time, the rows come after their menu, which has looked in vain for the one where the keyboard starts. */
function useKeyboardOnFirstRow(): void {
  useEffect(() => {
    const menu = document.activeElement
    if (!wasKeyPressedLast() || menu?.role !== 'menu') return
    menu.querySelector<HTMLElement>('[role="menuitem"]')?.focus({ preventScroll: true })
  }, [])
}

/** The ways to take a text out of the application. */
export function ExportRows({ read, inWords, label, renderBlock, toPng }: ExportRowsProps) {
  useKeyboardOnFirstRow()
  const exported = { ...read(), inWords }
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
