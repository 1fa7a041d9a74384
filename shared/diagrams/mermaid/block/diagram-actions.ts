/*
 * Gives the diagram block its copy, download and save actions, and the action that stores a
 * default style. Actions on the drawing read its markup from the page when they run, so they hand
 * over what is on screen at that moment, and without a drawing they show a toast and stop.
 * Failures of the PNG export and of both saves end in a toast here, whereas a refused copy is
 * passed on to the caller.
 */
import { useCopyFlash } from '@quendal/design-system/copy-flash'
import { peopleErrorSentence } from '@quendal/kit/error-sentences'
import { toast } from '@quendal/kit/notify'
import { useHasAppBinding } from '@quendal/rich-content/blocks/app-bindings/bind'
import { useSetMermaidPreferences } from '@quendal/rich-content/blocks/app-bindings/diagrams'
import {
  copyMermaidSource,
  downloadMermaidPng,
  downloadMermaidSource,
  downloadMermaidSvg,
  saveMermaidToWorkspace,
} from '../files'
import type { MermaidStyle } from '../runtime/style'

interface DrawnDiagram {
  readonly source: string
  readonly title?: string
  /** As it stands in the page; nothing while there is none. */
  readonly drawing: SVGSVGElement | null
}

const sentenceOf = (failure: unknown) => peopleErrorSentence(failure, undefined, { card: true })

/**
 * Copies the text of a diagram, and saves it or its drawing. A copy that is refused fails, so that whoever ran it can
 * tell the person.
 */
export function useDiagramActions({ source, title, drawing }: DrawnDiagram) {
  const { copied: isCopied, flash } = useCopyFlash()

  // The flash comes after the await, so a refused copy rejects before anything is shown as copied.
  async function copySource(): Promise<void> {
    await copyMermaidSource(source)
    flash()
  }

  function saveSvg(): void {
    if (!drawing) toast.error('Nothing rendered yet')
    else downloadMermaidSvg(drawing.outerHTML, title)
  }

  async function savePng(): Promise<void> {
    // `void` drops the toast's return value, so that the early return fits `Promise<void>`.
    if (!drawing) return void toast.error('Nothing rendered yet')
    try {
      await downloadMermaidPng(drawing.outerHTML, title)
    } catch (failure) {
      console.error('[MermaidBlock] PNG export failed', failure)
      toast.error('PNG export failed')
    }
  }

  async function saveToFiles(): Promise<void> {
    if (!drawing) return void toast.error('Nothing rendered to save yet')
    try {
      await saveMermaidToWorkspace({ svg: drawing.outerHTML, source, title })
      toast.success('Saved to your files', { description: 'In the Diagrams folder' })
    } catch (failure) {
      console.error('[MermaidBlock] save to workspace failed', failure)
      toast.error('Diagram not saved', { description: sentenceOf(failure) })
    }
  }

  return { isCopied, copySource, saveSvg, savePng, saveSource: () => downloadMermaidSource(source, title), saveToFiles }
}

/** Makes a style the person's default, where the application keeps it. */
export function useSaveDefaultStyle(): (style: MermaidStyle) => Promise<void> {
  const isKept = useHasAppBinding('useSetMermaidPreferences')
  const store = useSetMermaidPreferences()
  // Only these three fields are handed to the store, whatever else the style object carries.
  return async ({ theme, look, layout }) => {
    try {
      // Thrown inside the `try`, so an app without this binding ends in the same error toast as a
      // store that fails, and success is never announced.
      if (!isKept) throw new Error("This app doesn't keep a default style.")
      await store({ theme, look, layout })
      toast.success('Default diagram style saved')
    } catch (failure) {
      toast.error('Diagram style not saved', { description: sentenceOf(failure) })
    }
  }
}
