/*
 * Runs a page file's method calls on texts and lists, choosing each method by name in a `switch`
 * so that no other method can be reached. The caller's `Work` is charged along the way and throws
 * once a limit is passed. List methods hand their callback back through `run.call`, since a
 * `PageFunction` holds an expression and cannot be called directly. A name that no branch knows
 * comes back as a marker, which `callMethod` turns into an error.
 */
import { readMember } from './members'
import { PageFunction } from './scope'
import { joinTexts, numberOfValue, textOfValue } from './texts'
import type { Work } from './work'

const LONGEST_PADDING = 64
/** So many pairs of characters are compared in the time of one step. */
const COMPARISONS_A_STEP = 1024

interface MethodRun {
  readonly mapMax: number
  readonly work: Work
  call(called: PageFunction, given: readonly unknown[]): unknown
}

/** A method call of a page file. The methods are those of the language, on texts and lists alone. */
export function callMethod(owner: unknown, method: string, given: readonly unknown[], run: MethodRun): unknown {
  if (method === 'length') return readMember(owner, 'length')
  // A list is cut to its first `mapMax` items before its method runs: with a `mapMax` of 100,
  // `includes` on 150 items misses the last 50, while `.length` still says 150.
  const answer =
    typeof owner === 'string'
      ? callTextMethod(owner, method, given, run.work)
      : Array.isArray(owner)
        ? callListMethod(owner.slice(0, run.mapMax), method, given, run)
        : UNKNOWN
  if (answer === UNKNOWN) throw new Error(`.${method}() cannot be used on this value`)
  return answer
}

/**
 * A symbol of its own, so that `find` may answer `undefined` without being taken for an unknown
 * method.
 */
const UNKNOWN = Symbol('no such method')

function callTextMethod(text: string, method: string, given: readonly unknown[], work: Work): unknown {
  work.countText(text.length)
  const textAt = (index: number) => textOfValue(given[index], work)
  /** The text to search for. It also counts the steps that the search takes. */
  const sought = () => {
    const part = textAt(0)
    // Charged before the search runs: 10,240 characters searched for 100 cost 1,000 steps.
    work.countSteps((text.length * part.length) / COMPARISONS_A_STEP)
    return part
  }
  switch (method) {
    case 'toUpperCase':
      return text.toUpperCase()
    case 'toLowerCase':
      return text.toLowerCase()
    case 'trim':
      return text.trim()
    case 'startsWith':
      return text.startsWith(sought())
    case 'endsWith':
      return text.endsWith(sought())
    case 'includes':
      return text.includes(sought())
    case 'slice':
      return text.slice(...sliceEnds(given, work))
    case 'split': {
      // Without this, a missing separator would become the text `undefined`, and the text would be
      // cut at that word.
      if (given[0] === undefined) return [text]
      const pieces = text.split(sought())
      work.countSteps(pieces.length)
      return pieces
    }
    case 'charAt':
      return text.charAt(numberOfValue(given[0], work))
    case 'padStart':
    case 'padEnd': {
      // `NaN` becomes 0 and 500 becomes 64. A text that is already long enough comes back
      // unpadded.
      const length = Math.min(numberOfValue(given[0], work) || 0, LONGEST_PADDING)
      return text[method](length, given[1] === undefined ? ' ' : textAt(1))
    }
    default:
      return UNKNOWN
  }
}

function callListMethod(list: readonly unknown[], method: string, given: readonly unknown[], run: MethodRun): unknown {
  const { work } = run
  work.countSteps(list.length)
  const callback = () => {
    const [called] = given
    // Checked before the list is walked, so a wrong callback throws on an empty list too.
    if (!(called instanceof PageFunction)) throw new Error('a list method needs an arrow function')
    return (...args: unknown[]) => run.call(called, args)
  }
  const forEach = () => {
    const call = callback()
    return (item: unknown, index: number) => call(item, index)
  }
  switch (method) {
    case 'map':
      return list.map(forEach())
    case 'filter':
      return list.filter(forEach())
    case 'find':
      return list.find(forEach())
    case 'some':
      return list.some(forEach())
    case 'every':
      return list.every(forEach())
    case 'sort': {
      const call = callback()
      return list.toSorted((one, other) => numberOfValue(call(one, other), work))
    }
    case 'reduce': {
      const call = callback()
      const add = (sum: unknown, item: unknown, index: number) => call(sum, item, index)
      // The count of arguments tells an explicit `undefined` start from none. Without a start,
      // `[5, 7]` calls back once, with 5, 7 and index 1. An empty list gives `undefined` where the
      // language would throw.
      return given.length > 1 || list.length === 0 ? list.reduce(add, given[1]) : list.reduce(add)
    }
    case 'slice':
      return list.slice(...sliceEnds(given, work))
    case 'join':
      return joinTexts(list, given[0] === undefined ? ',' : textOfValue(given[0], work), work)
    case 'includes': {
      const [sought] = given
      if (typeof sought === 'string') work.countSteps((list.length * sought.length) / COMPARISONS_A_STEP)
      return list.includes(sought)
    }
    default:
      return UNKNOWN
  }
}

function sliceEnds(given: readonly unknown[], work: Work): [start?: number, end?: number] {
  // An end left out must stay `undefined`. As a number it would be `NaN`, which counts as 0, and
  // `'abc'.slice(1)` would give an empty text.
  const end = (value: unknown) => (value === undefined ? undefined : numberOfValue(value, work))
  return [end(given[0]), end(given[1])]
}
