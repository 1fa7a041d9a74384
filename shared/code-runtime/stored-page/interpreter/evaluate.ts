/*
 * Works out the value of an expression from a page file by walking its tree, without running it as
 * JavaScript. `evaluate` calls itself for the parts, reads names from the scope and site data from
 * the run, and leaves members, operators and methods to their own modules. Functions and elements
 * come out as values that keep their scope, to be called or drawn later. The shared `work` is
 * charged along the way, which is how a page that asks for too much gets stopped.
 */
import { ownValue } from '@quendal/kit/own-value'
import { isPlainRecord } from '@quendal/kit/unknown-value'
import { type ClassValue, clsx } from 'clsx'
import { formatPageValue } from '../format-value'
import type { NamedExpression, PageExpression } from '../page-tree'
import { viewerForPages } from '../page-viewer'
import { isPrototypeName, RESERVED_SITE_NAMES } from '../reserved-names'
import { readMember } from './members'
import { callMethod } from './methods'
import { applyOperator } from './operators'
import { ElementValue, PageFunction, Scope } from './scope'
import { fillTemplate, numberOfValue, textOfValue } from './texts'
import type { Work } from './work'

/**
 * Passed on unchanged through nested calls, so a whole page shares one count of work and one
 * moment in time.
 */
export interface PageRun {
  readonly data: Readonly<Record<string, unknown>>
  readonly mapMax: number
  readonly now: Date | number
  readonly work: Work
}

export function evaluate(expression: PageExpression, scope: Scope, run: PageRun): unknown {
  const { work } = run
  work.countSteps(1)
  const read = (part: PageExpression) => evaluate(part, scope, run)

  switch (expression.k) {
    case 'lit':
      return expression.v
    case 'id':
      return scope.get(expression.n)
    case 'hook':
      return siteValue(run.data, expression.n)
    case 'mem':
      return readMember(read(expression.o), expression.p)
    case 'idx': {
      const owner = read(expression.o)
      // The index is turned into text first, so `rows[1]` asks for the member "1".
      return readMember(owner, textOfValue(read(expression.i), work))
    }
    case 'un': {
      const value = read(expression.a)
      if (expression.op === '!') return !value
      return expression.op === '-' ? -numberOfValue(value, work) : numberOfValue(value, work)
    }
    case 'log': {
      const left = read(expression.a)
      // The right side is read only if the left does not decide, and the result is the operand
      // itself: `0 || 'none'` gives 'none'.
      if (expression.op === '&&') return left && read(expression.b)
      if (expression.op === '||') return left || read(expression.b)
      return left ?? read(expression.b)
    }
    case 'cond':
      // Only the chosen branch is read, so a fault in the other one does not show.
      return read(expression.c) ? read(expression.a) : read(expression.b)
    case 'bin':
      return applyOperator(expression.op, read(expression.a), read(expression.b), work)
    case 'tpl':
      return fillTemplate(expression.q, expression.e.map(read), work)
    case 'arr':
      return expression.items.map(read)
    case 'obj':
      return recordOf(expression.props, read)
    case 'fn':
      // The body does not run yet. It keeps this scope, and so sees the names around the place
      // where it was written.
      return new PageFunction(expression.ps, expression.body, scope)
    case 'cn':
      return clsx(expression.a.map((part) => classValueOf(read(part), work)))
    case 'fmt':
      return formatPageValue(expression.f, expression.a.map(read), run.now)
    case 'objfn':
      return entriesOf(expression.f, read(expression.a), work)
    case 'jsx':
      return new ElementValue(expression.n, scope)
    case 'call': {
      const owner = read(expression.o)
      const given = expression.a.map(read)
      // Without `opt`, a missing owner goes on to `callMethod`, which refuses it.
      if (expression.opt && owner == null) return undefined
      return callMethod(owner, expression.m, given, {
        mapMax: run.mapMax,
        work,
        // Uses the same `run`, so the steps taken for each item count towards the page's limit.
        call: (called, args) => callFunction(called, args, run),
      })
    }
    default:
      throw new Error('This file holds an expression that this site does not know')
  }
}

function callFunction({ parameters, body, scope }: PageFunction, given: readonly unknown[], run: PageRun): unknown {
  // The parent is the scope where the function was written, not the one it is called from.
  const inner = new Scope(scope.frame, scope)
  inner.bind(parameters, given)
  return evaluate(body, inner, run)
}

function siteValue(data: Readonly<Record<string, unknown>>, key: string): unknown {
  const value = ownValue(data, key)
  if (key === 'viewer') return viewerForPages(value)
  // A key that the site lacks reads as an empty record, so `team.name` draws nothing instead of
  // failing. Null stays null.
  return value === undefined ? {} : value
}

/** The properties that a node or a record of the file names. */
export function recordOf(
  named: readonly NamedExpression[],
  read: (expression: PageExpression) => unknown,
): Record<string, unknown> {
  const record: Record<string, unknown> = {}
  for (const [name, expression] of named) {
    // A reserved name fails the whole record, while a name of the prototype is left out with its
    // value unread.
    if (RESERVED_SITE_NAMES.test(name)) throw new Error(`"${name}" is a name only the site uses`)
    if (!isPrototypeName(name)) record[name] = read(expression)
  }
  return record
}

function entriesOf(part: string, value: unknown, work: Work): unknown[] {
  // Anything but a list or a plain record counts as empty.
  const holder = Array.isArray(value) || isPlainRecord(value) ? value : {}
  const keys = Object.keys(holder)
  work.countSteps(keys.length)
  if (part === 'keys') return keys
  return part === 'values' ? Object.values(holder) : Object.entries(holder)
}

/** A copy that counts its items, since a list may hold itself many times over. */
function classValueOf(value: unknown, work: Work): ClassValue {
  work.countSteps(1)
  if (Array.isArray(value)) return value.map((item) => classValueOf(item, work))
  if (typeof value === 'string') work.countText(value.length)
  // Null also passes here and stays null.
  if (typeof value === 'object' && !isPlainRecord(value)) return null
  return value as ClassValue
}
