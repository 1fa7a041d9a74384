import { ownValue } from '@quendal/kit/own-value'

export type QuestionFamily = 'CHECKBOX' | 'DROPDOWN' | 'TOGGLE' | 'RADIO' | 'SLIDER' | 'TEXT' | 'INPUT'

interface FamilyRecord {
  readonly family: QuestionFamily
  /** The name of the type in a value. `label` is its name in a text. */
  readonly type: string
  readonly label: string
  /** Words by which people and models ask for it. */
  readonly pattern: RegExp
}

// biome-ignore format: a table reads better in rows
/** The first whose words stand in the type wins. */
const QUESTION_TYPE_FAMILIES: readonly FamilyRecord[] = [
  { family: 'CHECKBOX', type: 'checkbox', label: 'Checkbox', pattern: /check.*box|multiple.*choice|multi.*select|select.*(?:all|many|multiple)/i },
  { family: 'DROPDOWN', type: 'dropdown', label: 'Dropdown', pattern: /drop.*down|select(?!\s+radio)/i },
  { family: 'TOGGLE', type: 'toggle', label: 'Toggle', pattern: /toggle|switch|boolean|yes[_/-]no/i },
  { family: 'RADIO', type: 'radio', label: 'Radio', pattern: /radio|single.*choice/i },
  { family: 'SLIDER', type: 'slider', label: 'Slider', pattern: /slider|range|scale|rating/i },
  { family: 'TEXT', type: 'text', label: 'Text', pattern: /text.*area|long.*text|paragraph/i },
  { family: 'INPUT', type: 'input', label: 'Input', pattern: /input|short.*text|single.*line/i },
]

export const questionTypeFamily = (typeText: string): QuestionFamily =>
  QUESTION_TYPE_FAMILIES.find(({ pattern }) => pattern.test(typeText))?.family ?? 'TEXT'

const LABELS_BY_TYPE = Object.fromEntries(QUESTION_TYPE_FAMILIES.map(({ type, label }) => [type, label]))
const LABELS_BY_FAMILY = Object.fromEntries(QUESTION_TYPE_FAMILIES.map(({ family, label }) => [family, label]))

/** What a text calls the type that a value names. */
export const typeLabelOf = (type: string): string =>
  ownValue(LABELS_BY_TYPE, type) ?? LABELS_BY_FAMILY[questionTypeFamily(type)] ?? 'Text'
