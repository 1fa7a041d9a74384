import { pageOnWeb } from '@quendal/kit/page-on-web'

type Entries = Readonly<Record<string, unknown>>

export interface AiEnvelope {
  /** The name of the element around everything. */
  readonly kind: string
  readonly attributes?: Entries
  /** Where it was copied from, in words. */
  readonly location: string
  readonly description: string
  readonly context?: Entries
  readonly summary?: string
  /** What the model is to do with it. */
  readonly instructions?: string
  readonly data: unknown
  /** `json` unless given; any other format holds a text. */
  readonly dataFormat?: string
}

interface AiEnvelopeOptions {
  readonly url?: string
  readonly route?: string
  readonly capturedAt?: string
}

const NAME = /^[A-Za-z_][\w.-]*$/
const FORMAT = /^[a-z][a-z\d-]*$/
const JSON_ESCAPES: Readonly<Record<string, string>> = { '<': '\\u003c', '>': '\\u003e', '&': '\\u0026' }

const escapeText = (text: string) => text.replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('>', '&gt;')
const escapeAttribute = (text: string) => escapeText(text).replaceAll('"', '&quot;').replaceAll("'", '&apos;')

function checkedName(name: string): string {
  if (!NAME.test(name)) throw new Error(`Invalid AI envelope name: ${name}`)
  return name
}

/** The entries that say something, as texts. */
const given = (entries: Entries = {}) =>
  Object.entries(entries)
    .filter(([, value]) => value !== null && value !== undefined && value !== '')
    .map(([name, value]) => [checkedName(name), String(value)] as const)

/** The text in a fence that nothing in it can close. */
export function fencedBlock(text: string, info: string, shortest = 3): string {
  const longest = (text.match(/`+/g) ?? []).reduce((most, { length }) => Math.max(most, length), 0)
  const fence = '`'.repeat(Math.max(shortest, longest + 1))
  return `${fence}${info}\n${text}${text.endsWith('\n') ? '' : '\n'}${fence}`
}

function dataBlock(data: unknown, format: string): string {
  if (format !== 'json') {
    if (!FORMAT.test(format)) throw new Error(`Invalid AI envelope data format: ${format}`)
    if (typeof data !== 'string') throw new Error(`AI envelope ${format} data must be text.`)
    return fencedBlock(data, format)
  }
  const json: string | undefined = JSON.stringify(data, null, 2)
  if (json === undefined) throw new Error('AI envelope data must be JSON serializable.')
  return fencedBlock(json.replace(/[<>&]/g, (sign) => JSON_ESCAPES[sign] ?? sign).trimEnd(), 'json')
}

/** Content for a model, with where it comes from. No part of it can end the tags around it. */
export function aiEnvelopeText(envelope: AiEnvelope, options: AiEnvelopeOptions = {}): string {
  const { kind, location, description, summary, data, dataFormat = 'json' } = envelope
  const page = pageOnWeb()
  const { url = page?.href ?? '', route = page?.pathname ?? '', capturedAt = new Date().toISOString() } = options
  const name = checkedName(kind)
  const attributes = given(envelope.attributes).map(([key, value]) => ` ${key}="${escapeAttribute(value)}"`)
  const context = [
    ['location', location] as const,
    ...given({ url, route }),
    ['copied', description] as const,
    ['copied-at', capturedAt] as const,
    ...given(envelope.context),
  ]
  const instructions = envelope.instructions?.trim().replace(/<\/(instructions\s*>)/gi, '<\\/$1')
  return [
    ...(instructions ? ['<instructions>', instructions, '</instructions>', ''] : []),
    `<${name}${attributes.join('')}>`,
    '<context>',
    ...context.map(([key, value]) => `<${key}>${escapeText(value)}</${key}>`),
    '</context>',
    ...(summary ? ['<summary>', escapeText(summary), '</summary>'] : []),
    `<data format="${dataFormat}">`,
    dataBlock(data, dataFormat),
    '</data>',
    `</${name}>`,
  ].join('\n')
}
