/*
 * Defines the slug of a directive, "directive_v", version, class and noun, and builds, parses and
 * recognizes it. The table of classes is the one source for the types, the capability and the
 * label, so a new class starts there. Building throws on bad parts, while parsing answers null.
 * The prefix test accepts more than the parser does, which lets a caller tell a malformed
 * directive from another kind.
 */
import { ownValue } from '@quendal/kit/own-value'
import { KIND_KEY } from '@quendal/rich-content/kind-key'

/** What a directive does to what it names. The vocabulary is closed. */
const CLASSES = {
  reference: { capability: 'pure', inContent: true, actionLabel: 'Reference' },
  view: { capability: 'pure', inContent: false, actionLabel: 'View' },
  create: { capability: 'side_effect', inContent: false, actionLabel: 'Create' },
  update: { capability: 'side_effect', inContent: false, actionLabel: 'Update' },
  delete: { capability: 'side_effect', inContent: false, actionLabel: 'Delete' },
  action: { capability: 'side_effect', inContent: false, actionLabel: 'Run' },
  validation: { capability: 'pure', inContent: false, actionLabel: 'Validate' },
  secret: { capability: 'sensitive', inContent: true, actionLabel: 'Secret' },
} as const

export type DirectiveClass = keyof typeof CLASSES
export type DirectiveCapability = (typeof CLASSES)[DirectiveClass]['capability']

export interface ParsedDirectiveKind {
  readonly slug: string
  readonly version: number
  readonly directiveClass: DirectiveClass
  readonly noun: string
  readonly capability: DirectiveCapability
  readonly executes: boolean
  /** Whether the directive stays where the text has it. */
  readonly inContent: boolean
}

const PREFIX = 'directive_v'
const NOUN = /^[a-z][a-z0-9_]*$/
/**
 * The class group takes no underscore, so "directive_v12_update_project_task" splits into 12,
 * update and project_task. A class name with an underscore could be built but would not parse.
 */
const SLUG = /^directive_v(\d+)_([^_]+)_([a-z][a-z0-9_]*)$/
/**
 * Anchored only at the start, so a text still being streamed matches once the prefix has arrived.
 * The kind must be the first member.
 */
const DIRECTIVE_JSON = /^\s*\{\s*"__kind"\s*:\s*"directive_v/

/**
 * Asks for own members only, since a name such as "constructor" would otherwise be found on the
 * prototype.
 */
const isDirectiveClass = (name: string): name is DirectiveClass => Object.hasOwn(CLASSES, name)
export const isDirectiveNoun = (noun: unknown): noun is string => typeof noun === 'string' && NOUN.test(noun)
export const actionLabelOf = (directiveClass: DirectiveClass): string => CLASSES[directiveClass].actionLabel

export function directiveKind(directiveClass: DirectiveClass, noun: string, version = 1): string {
  // The type already demands a known class, but a cast or plain JavaScript can bring in another
  // string at run time.
  if (!isDirectiveClass(directiveClass)) {
    throw new Error(
      `unknown directive class ${JSON.stringify(directiveClass)}; the vocabulary is CLOSED: ${Object.keys(CLASSES).join(', ')}.`,
    )
  }
  if (!isDirectiveNoun(noun)) {
    throw new Error(
      `invalid directive noun ${JSON.stringify(noun)} for class ${JSON.stringify(directiveClass)}: a noun is lowercase [a-z0-9_], starts with a letter, and is non-empty.`,
    )
  }
  return `${PREFIX}${version}_${directiveClass}_${noun}`
}

export function parseDirectiveKind(slug: string): ParsedDirectiveKind | null {
  // Without a match the name falls back to an empty string, which is no class, so one check below
  // covers both a wrong shape and an unknown class such as "publish".
  const [, version, name = '', noun = ''] = SLUG.exec(slug) ?? []
  const known = ownValue(CLASSES, name)
  if (!known) return null
  const { capability, inContent } = known
  // True for create, update, delete and action; a secret is sensitive but does not execute.
  const executes = capability === 'side_effect'
  return {
    slug,
    version: Number(version),
    directiveClass: name as DirectiveClass,
    noun,
    capability,
    executes,
    inContent,
  }
}

/** Whether the kind lies in the names that are kept for directives. It may still be malformed. */
export const isDirectiveSlug = (kind: unknown): kind is string => typeof kind === 'string' && kind.startsWith(PREFIX)

/** Whether the text is, or begins to be, the JSON of a directive. */
export const isDirectiveKindJson = (text: string): boolean => DIRECTIVE_JSON.test(text)

/**
 * The kind comes first, so that the JSON text of a directive begins the way isDirectiveKindJson
 * expects.
 */
export const kindItemsValue = <Item>(kind: string, items: Item) => ({ [KIND_KEY]: kind, items }) as const
