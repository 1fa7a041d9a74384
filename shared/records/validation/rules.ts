import { numberOr, textOr } from '@quendal/data/stored-values'
import type { FieldRule, RecordValues, TableField } from '@quendal/data/types'
import { ownValue } from '@quendal/kit/own-value'
import { type PredictedRefusal, refusalOf } from './refusal'

const RULE_HINT = 'FLD-3.'
const BOUND_HINT = 'FLD-3: an attached validation Rule, not a behavior.'
const SAME_HINT = 'FLD-3 / T8: a constraint across two fields is a Rule attached to one of them, never a behavior.'

export const comparesFields = ({ kind }: FieldRule) => kind === 'equals_field' || kind === 'differs_from_field'

/** The number that the rule names. Without one it is NaN, with which no comparison is true. */
const boundOf = (rule: FieldRule) => numberOr(rule.value, Number.NaN)

function lengthRefusal(field: TableField, rule: FieldRule, text: string) {
  const { min } = rule
  // The store counts characters. An emoji is one to it, and two or more to a text's own length.
  const length = [...text].length
  if (length > boundOf(rule)) return refusalOf(field, `is longer than ${rule.value} characters`, RULE_HINT)
  if (text === '' || typeof min !== 'number' || length >= min) return undefined
  return refusalOf(field, `has to be at least ${min} characters long`, RULE_HINT, { rule: 'length', min })
}

const LONGEST_PATTERN = 1000
const MOST_STEPS = 1_000_000

/**
 * Whether somebody else's pattern could hold up the page, for hours even. It is tried with every way in which its repeats
 * can share the text, and a part that is repeated as a whole doubles these ways with each character.
 */
function mayTakeLong(pattern: string, text: string): boolean {
  if (pattern.length > LONGEST_PATTERN) return true
  const plain = pattern.replace(/\\.|\[(?:\\.|[^\]\\])*\]/gs, 'x')
  const count = (part: RegExp) => plain.match(part)?.length ?? 0
  const repeats = count(/[*+]|\{\d+,/g) + (plain.startsWith('^') ? 0 : 1)
  const choices = count(/(?<![(*+?}])\?/g) + (/\)(?:[*+]|\{)/.test(plain) ? text.length : 0)
  return (text.length + 1) ** repeats * 2 ** choices > MOST_STEPS
}

function mayMatch(rule: unknown, text: string): boolean {
  const pattern = String(rule ?? '')
  if (mayTakeLong(pattern, text)) return true
  try {
    return new RegExp(pattern).test(text)
  } catch {
    // The store reads patterns in a dialect of its own. One that cannot be read here is left for it to judge.
    return true
  }
}

function patternRefusal(field: TableField, rule: FieldRule, text: string) {
  if (mayMatch(rule.value, text)) return undefined
  const problem = 'is not written the way this field expects'
  const example = textOr(rule.example, '').trim()
  if (!example) return refusalOf(field, problem, RULE_HINT)
  return refusalOf(field, problem, `Enter it like ${example}.`, { rule: 'pattern', example })
}

function comparisonRefusal(field: TableField, rule: FieldRule, value: unknown, values: RecordValues) {
  const otherKey = String(rule.value)
  const other = ownValue(values, otherKey)
  if (other === undefined) return undefined
  const isSame = JSON.stringify(other) === JSON.stringify(value)
  if (rule.kind === 'differs_from_field') {
    return isSame ? refusalOf(field, `and ${otherKey} have to be different`, RULE_HINT) : undefined
  }
  return isSame || other === null ? undefined : refusalOf(field, `and ${otherKey} have to be the same`, SAME_HINT)
}

/** The refusal of one value by one rule. Rules for numbers ignore texts, and rules for texts ignore numbers. */
export function ruleRefusal(
  field: TableField,
  rule: FieldRule,
  value: unknown,
  values: RecordValues,
): PredictedRefusal | undefined {
  if (comparesFields(rule)) return comparisonRefusal(field, rule, value, values)
  if (typeof value === 'number') {
    if (rule.kind === 'min' && value < boundOf(rule))
      return refusalOf(field, `has to be at least ${rule.value}`, BOUND_HINT)
    if (rule.kind === 'max' && value > boundOf(rule))
      return refusalOf(field, `cannot be more than ${rule.value}`, BOUND_HINT)
  }
  if (typeof value === 'string') {
    if (rule.kind === 'length') return lengthRefusal(field, rule, value)
    if (rule.kind === 'pattern') return patternRefusal(field, rule, value)
  }
  return undefined
}
