/*
 * Builds the list of menu rows for one piece of code: copying with line numbers, downloading,
 * previewing as HTML, publishing, and two ways of saving. The publish and save rows depend on what
 * the other hooks answer, the preview row on what the caller passes in. Rows that don't apply
 * stand in the array as false or undefined until the last step drops them, so the order in the
 * array is the order of the menu.
 */
import {
  CodeGlyph,
  CopyGlyph,
  DownloadGlyph,
  ExternalLinkGlyph,
  GlobeGlyph,
  LoaderCircleGlyph,
} from '@quendal/icons/glyphs'
import type { MenuItem } from '@quendal/rich-content/blocks/app-bindings/app-record'
import { languageFileExtension } from '../../source/code-languages'
import { downloadCode, numberLines } from '../languages/code-languages'
import { type useHtmlPreview, usePublishPageRows } from './html-page-rows'
import { useCodeSaveActions } from './use-code-save-actions'

interface SharedRowsInput {
  code: string
  language: string | undefined
  title?: string
  startLine?: number
  copy(text: string): unknown
  /** Nothing where the code can't be opened as a page. */
  preview: ReturnType<typeof useHtmlPreview> | undefined
  offersPublishing: boolean
}

/** The menu rows that blocks and snippets have in common. */
export function useSharedCodeRows(input: SharedRowsInput): MenuItem[] {
  const { code, language, title, startLine = 1, copy, preview, offersPublishing } = input
  // Called whether or not publishing is offered, because React needs the same hooks in the same
  // order at each render; offersPublishing only decides further down whether these rows go in.
  const publishRows = usePublishPageRows(code, language)
  const { saveToCode, openInEditor, isOpeningInEditor } = useCodeSaveActions({ code, language })

  const rows: (MenuItem | false | undefined)[] = [
    {
      key: 'copy-numbered',
      label: 'Copy with line numbers',
      category: 'Copy',
      icon: CopyGlyph,
      action: () => copy(numberLines(code, startLine)),
    },
    {
      key: 'download',
      label: 'Download as code',
      category: 'Download',
      description: `code.${language ? languageFileExtension(language) : 'txt'}`,
      icon: DownloadGlyph,
      action: () => downloadCode(code, language, title),
    },
    preview && {
      key: 'view-html',
      label: 'Open HTML preview',
      category: 'Preview',
      description: preview.disabledReason ?? 'Render in Canvas',
      disabled: preview.disabledReason !== undefined,
      icon: GlobeGlyph,
      action: preview.open,
    },
    ...(offersPublishing ? publishRows : []),
    saveToCode && {
      key: 'save-to-code',
      label: 'Save to Code files',
      category: 'Save',
      description: 'Add to your /code workspace',
      icon: CodeGlyph,
      action: saveToCode,
    },
    openInEditor && {
      key: 'save-and-open',
      label: 'Save and open in editor',
      category: 'Save',
      description: 'Drops into Chat Captures',
      disabled: isOpeningInEditor,
      icon: isOpeningInEditor ? LoaderCircleGlyph : ExternalLinkGlyph,
      action: openInEditor,
    },
  ]
  // The default comes before the spread, so a row that sets showToast itself keeps its own value.
  return rows.filter((row) => Boolean(row)).map((row) => ({ showToast: false, ...(row as MenuItem) }))
}
