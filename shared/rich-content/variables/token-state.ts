import { humanizeLabel } from '@quendal/kit/format'
import { isSnakeSlug } from '@quendal/rich-content/snake-slug'
import { isTemplateComment, parseSectionTag, type SectionMark } from '@quendal/rich-content/template-variables'

/** What a token in double braces is, and the sentence that says so. */
export interface VariableTokenState {
  readonly name: string
  /** `unbound` is a variable; `literal` is sent as it is written. */
  readonly state: 'unbound' | 'literal' | 'section'
  readonly title: string
  readonly section?: SectionMark
}

const WHOLE_TOKEN = /^\{\{([^}]+)\}\}$/

const SECTION_TITLES: Readonly<Record<SectionMark, (name: string) => string>> = {
  open: (name) => `Kept only when ${name} is filled`,
  inverse: (name) => `Kept only when ${name} is empty`,
  close: (name) => `End of the section for ${name}`,
}

export function variableTokenState(token: string): VariableTokenState {
  const tag = parseSectionTag(token)
  if (tag) {
    return { name: tag.name, state: 'section', section: tag.mark, title: SECTION_TITLES[tag.mark](tag.name) }
  }
  const name = (isTemplateComment(token) ? undefined : WHOLE_TOKEN.exec(token)?.[1]) ?? token
  if (isSnakeSlug(name.trim())) return { name, state: 'unbound', title: `Variable: ${name}` }
  return {
    name,
    state: 'literal',
    title: `Literal text — "${name}" is not a valid variable name, so it is sent as written`,
  }
}

/** The name in words: "user_id" reads "User ID". */
export const variableDisplayLabel = (name: string): string => humanizeLabel(name) || name

export function variableChipLabel({ name, state, section }: VariableTokenState): string {
  if (state === 'literal') return name
  const label = variableDisplayLabel(name)
  if (section === 'open') return `If ${label} not empty`
  if (section === 'inverse') return `If ${label} empty`
  return section === 'close' ? `End ${label}` : label
}
