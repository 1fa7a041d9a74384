import { awaitHostLoader, warnHostMissing } from '@quendal/rich-content/host'
import { readHostCapability } from '@quendal/rich-content/store'
import type { MermaidLibrary } from '../engine/library'
import { asMeant } from '../source/as-meant'
import { baseMermaidConfig, styledMermaidConfig } from './configuration'
import { type MermaidRenderOptions, mermaidStyleKey } from './style'

let loading: Promise<MermaidLibrary> | undefined
/** Of the style that the library was last given. */
let appliedStyle = ''
/** Whether there are further layouts. Asked once, since a page that lacks them goes on to lack them. */
let elk: Promise<boolean> | undefined

async function load(): Promise<MermaidLibrary> {
  await awaitHostLoader()
  const loadMermaid = readHostCapability('loadMermaid')
  if (!loadMermaid) {
    warnHostMissing('loadMermaid', 'diagrams show their source')
    throw new Error('This app has no diagram renderer installed.')
  }
  const library = await loadMermaid()
  library.initialize(baseMermaidConfig())
  appliedStyle = ''
  return library
}

/** The page's one renderer. After a failure the next call asks for it anew. */
export function loadMermaidRuntime(): Promise<MermaidLibrary> {
  loading ??= load().catch((failure: unknown) => {
    loading = undefined
    throw failure
  })
  return loading
}

/** Begins to load the renderer. What fails here is told by the first drawing. */
export function preloadMermaid(): void {
  if (typeof window !== 'undefined') loadMermaidRuntime().catch(() => {})
}

async function registerElk(library: MermaidLibrary): Promise<boolean> {
  try {
    const loadElk = readHostCapability('loadMermaidElk')
    if (!loadElk) throw new Error('no ELK layout from the host')
    library.registerLayoutLoaders(await loadElk())
    return true
  } catch (failure) {
    console.warn('[MermaidRuntime] ELK layout plugin failed to load; dagre only', failure)
    return false
  }
}

async function applyStyle(library: MermaidLibrary, options: MermaidRenderOptions): Promise<void> {
  if (options.layout === 'elk') elk ??= registerElk(library)
  const hasLayout = options.layout !== 'elk' || (await elk)
  const style: MermaidRenderOptions = hasLayout ? options : { ...options, layout: 'dagre' }
  const key = mermaidStyleKey(style)
  if (key === appliedStyle) return
  library.initialize(styledMermaidConfig(style))
  appliedStyle = key
}

let renders = 0

/** Draws the text. All drawings share the library's one configuration, so none may begin before the last has ended. */
export async function renderMermaidOnce(source: string, options: MermaidRenderOptions): Promise<{ svg: string }> {
  const library = await loadMermaidRuntime()
  await applyStyle(library, options)
  renders += 1
  const id = `mmd-${renders}`
  try {
    const { svg } = await library.render(id, asMeant(source))
    return { svg }
  } catch (failure) {
    // A library that draws in the page leaves what it had begun.
    if (typeof document !== 'undefined') for (const left of [id, `d${id}`]) document.getElementById(left)?.remove()
    throw failure
  }
}
