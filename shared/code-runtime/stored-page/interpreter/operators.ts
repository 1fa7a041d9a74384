/*
 * Applies a two-sided operator to two values that are already evaluated. Lists and records become
 * texts through `primitiveOf` instead of the language's own conversion, so that the work of
 * joining them is counted and can be refused. `applyOperator` converts the sides of `+` and of the
 * order operators before handing them on, while `looselyEqual` gets them raw, because it must
 * still tell objects apart.
 */
import { numberOfValue, primitiveOf, textOfValue } from './texts'
import type { Work } from './work'

export function applyOperator(operator: string, left: unknown, right: unknown, work: Work): unknown {
  // A comparison goes no further than the shorter text: 6,400 against 640 characters costs 10
  // steps.
  if (typeof left === 'string' && typeof right === 'string') work.countText(Math.min(left.length, right.length))
  switch (operator) {
    case '===':
      return left === right
    case '!==':
      return left !== right
    case '==':
      return looselyEqual(left, right, work)
    case '!=':
      return !looselyEqual(left, right, work)
    case '+':
      return sum(primitiveOf(left, work), primitiveOf(right, work), work)
    case '-':
      return numberOfValue(left, work) - numberOfValue(right, work)
    case '*':
      return numberOfValue(left, work) * numberOfValue(right, work)
    case '/':
      return numberOfValue(left, work) / numberOfValue(right, work)
    case '%':
      return numberOfValue(left, work) % numberOfValue(right, work)
    case '<':
    case '<=':
    case '>':
    case '>=':
      return isInOrder(operator, primitiveOf(left, work), primitiveOf(right, work))
    default:
      throw new Error(`"${operator}" is not an operator a page file uses`)
  }
}

const isObject = (value: unknown) => typeof value === 'object' && value !== null

function looselyEqual(left: unknown, right: unknown, work: Work): boolean {
  if (left == null || right == null) return left == null && right == null
  // Must come before the conversion: as texts, two separate lists `[1]` would be equal.
  if (isObject(left) && isObject(right)) return left === right
  // biome-ignore lint/suspicious/noDoubleEquals: The file's author wrote this operator, and means what it does.
  return primitiveOf(left, work) == primitiveOf(right, work)
}

function sum(left: unknown, right: unknown, work: Work): string | number {
  if (typeof left !== 'string' && typeof right !== 'string') return Number(left) + Number(right)
  const texts = [textOfValue(left, work), textOfValue(right, work)] as const
  // Counted before joining, so two texts of 600,000 characters are refused before the long one
  // exists.
  work.countText(texts[0].length + texts[1].length)
  return texts[0] + texts[1]
}

function isInOrder(operator: '<' | '<=' | '>' | '>=', left: unknown, right: unknown): boolean {
  // The language compares two texts by their letters, and all else as numbers.
  const [a, b] = [left, right] as [number, number]
  // The cast changes no value: `'10' < '9'` is true as texts, `'10' < 9` is false as numbers.
  if (operator === '<') return a < b
  if (operator === '<=') return a <= b
  return operator === '>' ? a > b : a >= b
}
