import { globalSlot } from '@quendal/kit/global-slot'
import { parseJson } from '@quendal/kit/parse-json'
import { isRecord } from '@quendal/kit/unknown-value'
import { isKindJsonText, valueHasLiveKind } from '@quendal/rich-content/kind-json/kind-signals'
import { kindOfValue } from '@quendal/rich-content/kind-key'
import {
  DEEPEST_LEVEL,
  isKindValue,
  type RenderKind,
  readableKindMarkdown,
  readableValueMarkdown,
  TOO_DEEP,
} from './readable-markdown'
import { joinNonEmpty } from './titles'

interface RendererSlot {
  /** An embedding that knows its kinds sets this to write them in its own way. */
  impl: ((value: Readonly<Record<string, unknown>>, fallbackKind: string) => string) | null
  /** Whether the console was told that no embedding has set it. */
  announced: boolean
}

const rendererSlot = () =>
  globalSlot<RendererSlot>('quendal.content-ir.kind-value-markdown', () => ({ impl: null, announced: false }))

export const kindValueMarkdown = (value: Readonly<Record<string, unknown>>, fallbackKind = 'artifact'): string =>
  writeKind(value, 0, fallbackKind)

function writeKind(value: Readonly<Record<string, unknown>>, level: number, fallbackKind = 'artifact'): string {
  const slot = rendererSlot()
  if (slot.impl) return slot.impl(value, fallbackKind)
  if (!slot.announced) {
    slot.announced = true
    console.warn(
      '[@quendal/content-ir] No "kindValueMarkdown" registered, so kind values render through the generic readable form, not the host\'s kind registry.',
    )
  }
  return readableKindMarkdown(kindOfValue(value) ?? fallbackKind, value, writeNestedKind, level)
}

const writeNestedKind: RenderKind = (value, level) => writeKind(value, level)

/** Any JSON value as markdown, with the values of kinds in it written as such. */
export const valueMarkdown = (value: unknown): string => writeValue(withParsedKinds(value, 0), 0)

function writeValue(value: unknown, level: number): string {
  if (!Array.isArray(value)) return readableValueMarkdown(value, writeNestedKind, level)
  if (level > DEEPEST_LEVEL) return TOO_DEEP
  const blocks: string[] = []
  let run: unknown[] = []
  const endRun = () => {
    if (run.length > 0) blocks.push(readableValueMarkdown(run, writeNestedKind, level))
    run = []
  }
  for (const item of value) {
    const isBlock = isKindValue(item) || (typeof item === 'object' && valueHasLiveKind(item))
    if (isBlock) {
      endRun()
      blocks.push(writeValue(item, level + 1))
    } else {
      run.push(item)
    }
  }
  endRun()
  return joinNonEmpty(blocks)
}

/** The value, in which each text that is the JSON of a kind is replaced by what it says. */
function withParsedKinds(value: unknown, level: number): unknown {
  if (level > DEEPEST_LEVEL) return value
  if (typeof value === 'string') {
    const parsed = isKindJsonText(value) ? parseJson(value) : undefined
    return valueHasLiveKind(parsed) ? withParsedKinds(parsed, level + 1) : value
  }
  if (Array.isArray(value)) return value.map((item) => withParsedKinds(item, level + 1))
  if (!isRecord(value)) return value
  return Object.fromEntries(Object.entries(value).map(([key, member]) => [key, withParsedKinds(member, level + 1)]))
}
