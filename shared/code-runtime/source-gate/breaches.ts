import type { types } from '@babel/core'
import { SOURCE_GATE_LISTS } from './lists'
import { PAGE_BUILTINS } from './page-builtins'

// A gate, not a sandbox. It stops what stored code could write in a line to get at the person's session or the
// network. Code that hides its way, as by keeping `window` under another name first, gets past it: what keeps hostile
// code out is who may save it.

/** The bridge to the desktop process, which answers the person's access token. */
const SESSION_BRIDGE = 'companyApp'

/** The page of a frame, written out. Stored code shows one by React's `srcDoc` alone, for which `WrittenFrame` stands. */
const FRAME_SOURCE = 'srcdoc'

/** They mean the same wherever they stand, so no code has a use for them. */
const BANNED_ANYWHERE: readonly string[] = [SESSION_BRIDGE, FRAME_SOURCE]

const MAKES_ELEMENT: readonly string[] = ['createElement', 'createElementNS']

/** What runs the scripts of the markup that it is given. Other ways to set markup leave them alone. */
const RUNS_MARKUP: readonly string[] = ['createContextualFragment', 'write', 'writeln']

/** The names that the window itself has in a page. */
const WINDOWS: readonly string[] = [...SOURCE_GATE_LISTS.bannedComputedAccess, 'top', 'parent', 'frames', 'defaultView']

/** Only their members count: `order.fetch` is the author's own. */
const GLOBAL_OBJECTS: readonly string[] = [...WINDOWS, 'document', 'navigator']

const BANNED_MEMBERS: readonly string[] = [
  ...SOURCE_GATE_LISTS.bannedMemberAccess,
  ...SOURCE_GATE_LISTS.bannedGlobals,
  ...SOURCE_GATE_LISTS.bannedCallables,
  ...SOURCE_GATE_LISTS.bannedReflection,
]

type Node = types.Node | null | undefined

/** Whether nothing in the code declares this name where it is used. */
type IsFree = (name: string) => boolean

const listed = (list: readonly string[], name: string | undefined) =>
  name !== undefined && list.includes(name) ? name : undefined

/** The property that the code names in so many words; nothing for one that it works out. */
function writtenName(property: types.Node, computed: boolean | undefined): string | undefined {
  if (property.type === 'Identifier') return computed ? undefined : property.name
  if (property.type === 'StringLiteral') return property.value
  if (property.type !== 'TemplateLiteral' || property.expressions.length > 0) return undefined
  return property.quasis[0]?.value.cooked ?? undefined
}

const isMember = (node: Node) => node?.type === 'MemberExpression' || node?.type === 'OptionalMemberExpression'

const freeName = (node: Node, isFree: IsFree) =>
  node?.type === 'Identifier' && isFree(node.name) ? node.name : undefined

/** `window`, and also the `top` of `window.top`. */
function globalObject(node: Node, isFree: IsFree): string | undefined {
  return listed(GLOBAL_OBJECTS, globalName(node, isFree))
}

/** `fetch`, whether it is written so or as `window.fetch`. */
function globalName(node: Node, isFree: IsFree): string | undefined {
  if (!isMember(node)) return freeName(node, isFree)
  return globalObject(node.object, isFree) && writtenName(node.property, node.computed)
}

/** `const { fetch } = window`, and also `const { document: { cookie } } = window`. */
function bannedInPattern(pattern: Node, owner: string | undefined): string | undefined {
  if (pattern?.type === 'AssignmentPattern') return bannedInPattern(pattern.left, owner)
  if (pattern?.type !== 'ObjectPattern' || !listed(GLOBAL_OBJECTS, owner)) return undefined
  for (const property of pattern.properties) {
    if (property.type !== 'ObjectProperty') continue
    const name = writtenName(property.key, property.computed)
    const banned =
      listed(BANNED_MEMBERS, name) ?? (name ? bannedInPattern(property.value, name) : listed(WINDOWS, owner))
    if (banned !== undefined) return banned
  }
  return undefined
}

/** What the code writes out of a text; nothing for what is no text. */
function writtenText(node: Node): string | undefined {
  if (node?.type === 'StringLiteral') return node.value
  if (node?.type === 'TemplateLiteral') return node.quasis.map(({ value }) => value.cooked ?? '').join('')
  if (node?.type !== 'BinaryExpression' || node.operator !== '+') return undefined
  const parts = [writtenText(node.left), writtenText(node.right)]
  return parts.some((part) => part !== undefined) ? parts.join('') : undefined
}

/** `createElement`, also as compiled code calls what it has imported: `(0, _react.createElement)(…)`. */
function calledName(callee: Node): string | undefined {
  if (callee?.type === 'SequenceExpression') return calledName(callee.expressions.at(-1))
  if (callee?.type === 'Identifier') return callee.name
  return isMember(callee) ? writtenName(callee.property, callee.computed) : undefined
}

function runsScript(callee: types.Node, texts: readonly string[]): boolean {
  const name = calledName(callee)
  if (listed(MAKES_ELEMENT, name)) return texts.some((text) => /^(\w+:)?script$/i.test(text))
  return Boolean(listed(RUNS_MARKUP, name)) && texts.some((text) => /<(\w+:)?script/i.test(text))
}

/** Every function that the engine itself brings; code is read where nobody has added others. */
const isBuiltin = (name: string): boolean =>
  listed(PAGE_BUILTINS, name) !== undefined || typeof Reflect.get(globalThis, name) === 'function'

/** The built-in thing that this is, or belongs to: `Headers` for `window.Headers.prototype.set`. */
function builtinOf(node: Node, isFree: IsFree): string | undefined {
  const own = globalName(node, isFree)
  if (own !== undefined && isBuiltin(own)) return own
  if (!isMember(node)) return undefined
  // The classes of a page's elements are not there where its code is read.
  const isPrototype = writtenName(node.property, node.computed) === 'prototype'
  return (isPrototype ? globalName(node.object, isFree) : undefined) ?? builtinOf(node.object, isFree)
}

/** The names that an object brings; nothing when it can bring others too. */
function writtenNames(node: Node): readonly string[] | undefined {
  if (node?.type !== 'ObjectExpression') return undefined
  const names = node.properties.map((one) =>
    one.type === 'SpreadElement' ? undefined : writtenName(one.key, one.computed),
  )
  return names.every((name) => name !== undefined) ? names : undefined
}

const SETS_MEMBERS: readonly string[] = ['assign', 'defineProperties']
const SETS_ONE: readonly string[] = ['defineProperty', '__defineGetter__', '__defineSetter__']

/** What the page's own requests go through, where the code would put something of its own in its place. */
function bannedWrite(callee: types.Node, args: readonly Node[], isFree: IsFree): string | undefined {
  const method = calledName(callee)
  const isOne = listed(SETS_ONE, method) !== undefined
  if (!isMember(callee) || !(isOne || listed(SETS_MEMBERS, method))) return undefined
  // `window.__defineGetter__('fetch', …)` names the object before the call.
  const [owner, given] = method?.startsWith('__') ? [callee.object, args[0]] : args
  const builtin = builtinOf(owner, isFree)
  const global = globalObject(owner, isFree)
  if (builtin !== undefined || global === undefined) return builtin
  const text = isOne ? writtenText(given) : undefined
  const names = isOne ? text !== undefined && [text] : writtenNames(given)
  if (!names) return listed(WINDOWS, global)
  return names.find((name) => listed(BANNED_MEMBERS, name) || isBuiltin(name))
}

function bannedCall(callee: types.Node, args: readonly Node[], isFree: IsFree): string | undefined {
  const method = isMember(callee) ? writtenName(callee.property, callee.computed) : undefined
  const timer = writtenText(args[0]) === undefined ? undefined : globalName(callee, isFree)
  const banned =
    listed(SOURCE_GATE_LISTS.bannedMemberCalls, method) ??
    listed(SOURCE_GATE_LISTS.bannedStringTimers, timer) ??
    bannedWrite(callee, args, isFree)
  if (banned !== undefined) return banned
  return runsScript(
    callee,
    args.map(writtenText).filter((text) => text !== undefined),
  )
    ? 'script'
    : undefined
}

/**
 * The banned name that this piece of code uses and that no substitute can stop; nothing where all is well. It reads
 * compiled code, since a comment in the source can bring in any name.
 */
export function bannedNameIn(node: types.Node, isFree: IsFree): string | undefined {
  switch (node.type) {
    case 'Identifier':
      return listed(BANNED_ANYWHERE, node.name)
    case 'StringLiteral':
      return listed(BANNED_ANYWHERE, node.value)
    case 'TemplateElement':
      return listed(BANNED_ANYWHERE, node.value.cooked ?? undefined)
    case 'ImportExpression':
      return 'import'
    case 'MemberExpression':
    case 'OptionalMemberExpression': {
      const banned = listed(BANNED_MEMBERS, globalName(node, isFree))
      const owner = node.computed ? globalObject(node.object, isFree) : undefined
      return banned ?? listed(WINDOWS, owner)
    }
    case 'VariableDeclarator':
      return bannedInPattern(node.id, globalName(node.init, isFree))
    case 'AssignmentExpression':
      return builtinOf(node.left, isFree) ?? bannedInPattern(node.left, globalName(node.right, isFree))
    case 'AssignmentPattern':
      return bannedInPattern(node.left, globalName(node.right, isFree))
    case 'CallExpression':
    case 'OptionalCallExpression':
    case 'NewExpression':
      return bannedCall(node.callee, node.arguments, isFree)
    case 'TaggedTemplateExpression':
      return bannedCall(node.tag, [node.quasi], isFree)
    default:
      return undefined
  }
}
