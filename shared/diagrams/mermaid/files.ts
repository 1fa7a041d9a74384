// How drawings and their texts leave the page. Other programs read these files, so they have to be whole by themselves.

import { loadWithRecovery } from '@quendal/kit/chunk-loading'
import { copyTextToClipboard } from '@quendal/kit/clipboard'
import { downloadFile, safeFileName, svgBlob } from '@quendal/kit/download'
import { canvasToBlob } from '@quendal/print/capture/canvas-blob'
import { pageFont } from './runtime/configuration'

export { safeFileName, svgBlob }

const SVG_START = /^\s*<svg[\s>]/i
/** Signs that no XML document may hold. */
// biome-ignore lint/suspicious/noControlCharactersInRegex: these are the ones.
const NOT_IN_XML = /[\u0000-\u0008\u000B\u000C\u000E-\u001F\uFFFE\uFFFF]/g

export interface PictureSize {
  readonly width: number
  readonly height: number
}

function drawingIn(markup: string): SVGSVGElement | null {
  return SVG_START.test(markup) ? new DOMParser().parseFromString(markup, 'text/html').querySelector('svg') : null
}

/** As the drawing's view box says, whatever its zoom. */
function naturalSizeOf(svg: SVGSVGElement): PictureSize | undefined {
  const [, , width = 0, height = 0, ...others] = (svg.getAttribute('viewBox') ?? '')
    .trim()
    .split(/[\s,]+/)
    .map(Number)
  return width > 0 && height > 0 && others.length === 0 ? { width, height } : undefined
}

/** What the drawing would inherit in a page, it has to say in a file. */
function nameFont(svg: SVGSVGElement): void {
  const font = pageFont()
  const named = svg.style.fontFamily || svg.getAttribute('font-family')
  if (!named || named === 'inherit') {
    svg.style.removeProperty('font-family')
    svg.setAttribute('font-family', font)
  }
  for (const style of svg.querySelectorAll('style')) {
    style.textContent = style.textContent.replace(/(font-family:\s*)inherit/gi, `$1${font}`)
  }
}

/** The drawing as a document of its own: well-formed, in its natural size, in the fonts of the page. */
export function standaloneSvg(markup: string): string {
  const svg = drawingIn(markup)
  if (!svg) return markup
  const size = naturalSizeOf(svg)
  if (size) {
    for (const property of ['display', 'width', 'height', 'max-width']) svg.style.removeProperty(property)
    svg.setAttribute('width', String(size.width))
    svg.setAttribute('height', String(size.height))
  }
  nameFont(svg)
  return new XMLSerializer().serializeToString(svg).replace(NOT_IN_XML, '')
}

const LONGEST_SIDE = 16_384
const MOST_PIXELS = 50_000_000
const UNKNOWN_SIZE: PictureSize = { width: 800, height: 600 }

/** In pixels, as near to the wanted scale as an engine can encode. */
export function pngSizeOf({ width, height }: PictureSize, wanted: number): PictureSize {
  const scale = Math.min(wanted, LONGEST_SIDE / width, LONGEST_SIDE / height, Math.sqrt(MOST_PIXELS / (width * height)))
  // Rounded up, both sides together could pass the limit again.
  const round = scale < wanted ? Math.floor : Math.round
  return { width: Math.max(1, round(width * scale)), height: Math.max(1, round(height * scale)) }
}

function dataAddress(svg: string): string {
  const bytes = new TextEncoder().encode(svg)
  let letters = ''
  for (const byte of bytes) letters += String.fromCharCode(byte)
  return `data:image/svg+xml;base64,${btoa(letters)}`
}

async function decoded(svg: string): Promise<HTMLImageElement> {
  const { promise, resolve, reject } = Promise.withResolvers<HTMLImageElement>()
  const image = new Image()
  image.onload = () => resolve(image)
  image.onerror = () => reject(new Error('SVG image decode failed'))
  image.src = dataAddress(svg)
  return promise
}

/** The drawing in pixels. What it leaves free is transparent, or paper. */
export async function rasterizeSvg(markup: string, scale = 2, paper?: string): Promise<HTMLCanvasElement> {
  const svg = standaloneSvg(markup)
  const image = await decoded(svg)
  const drawing = drawingIn(svg)
  const natural = (drawing && naturalSizeOf(drawing)) ?? {
    width: image.naturalWidth || UNKNOWN_SIZE.width,
    height: image.naturalHeight || UNKNOWN_SIZE.height,
  }
  const canvas = Object.assign(document.createElement('canvas'), pngSizeOf(natural, scale))
  const context = canvas.getContext('2d')
  if (!context) throw new Error('Canvas 2D context unavailable')
  if (paper) {
    context.fillStyle = paper
    context.fillRect(0, 0, canvas.width, canvas.height)
  }
  context.drawImage(image, 0, 0, canvas.width, canvas.height)
  return canvas
}

export async function rasterizeSvgToPng(markup: string, scale = 2): Promise<Blob> {
  return await canvasToBlob(await rasterizeSvg(markup, scale)).catch((cause: unknown) => {
    throw new Error('PNG encoding failed', { cause })
  })
}

export async function copyMermaidSource(source: string): Promise<void> {
  if (!(await copyTextToClipboard(source))) throw new Error('The browser refused the clipboard.')
}

export const copyMermaidSvg: (svg: string) => Promise<void> = copyMermaidSource

export const downloadMermaidSvg = (svg: string, title?: string | null): void =>
  downloadFile(safeFileName(title, 'svg'), standaloneSvg(svg), 'image/svg+xml;charset=utf-8')

export async function downloadMermaidPng(svg: string, title?: string | null, scale = 2): Promise<void> {
  downloadFile(safeFileName(title, 'png'), await rasterizeSvgToPng(svg, scale), 'image/png')
}

export const downloadMermaidSource = (source: string, title?: string | null): void =>
  downloadFile(safeFileName(title, 'mmd'), source, 'text/plain;charset=utf-8')

export interface SavedMermaid {
  readonly svg: string
  readonly source: string
  readonly title?: string
}

/** Keeps the drawing and its text among the person's files. */
export async function saveMermaidToWorkspace({ svg, ...text }: SavedMermaid) {
  const { saveToWorkspace } = await loadWithRecovery(() => import('@quendal/print/export/formats/save-to-workspace'))
  return saveToWorkspace({ ...text, svg: standaloneSvg(svg) })
}
