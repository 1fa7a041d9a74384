import type { ESTree } from 'vite'
import type { PageExpression, PageParameter } from '../../../shared/code-runtime/stored-page/page-tree.ts'
import { bare, type Reader, refuse } from './reader.ts'

const OPERATORS = ['===', '!==', '==', '!=', '<', '<=', '>', '>=', '+', '-', '*', '/', '%']
const OBJECT_FUNCTIONS = ['keys', 'values', 'entries']

type Call = ESTree.CallExpression

/** An expression of a page file as it is stored. */
export function expressionOf(given: ESTree.Expression, reader: Reader): PageExpression {
  const node = bare(given)
  const read = (each: ESTree.Expression) => expressionOf(each, reader)
  switch (node.type) {
    case 'Literal': {
      const { value } = node
      if (value === null || typeof value === 'string' || typeof value === 'number' || typeof value === 'boolean') {
        return { k: 'lit', v: value }
      }
      return refuse(reader, node, 'A page file has only texts, numbers, true, false and null.')
    }
    case 'Identifier':
      return node.name === 'undefined' ? { k: 'lit', v: null } : { k: 'id', n: node.name }
    case 'MemberExpression':
    case 'CallExpression':
      return chainOf(node, reader)
    case 'ChainExpression':
      return read(node.expression)
    case 'UnaryExpression':
      if (!['!', '-', '+'].includes(node.operator)) break
      return { k: 'un', op: node.operator, a: read(node.argument) }
    case 'LogicalExpression':
      return { k: 'log', op: node.operator, a: read(node.left), b: read(node.right) }
    case 'ConditionalExpression':
      return { k: 'cond', c: read(node.test), a: read(node.consequent), b: read(node.alternate) }
    case 'BinaryExpression':
      if (!OPERATORS.includes(node.operator) || node.left.type === 'PrivateIdentifier') break
      return { k: 'bin', op: node.operator, a: read(node.left), b: read(node.right) }
    case 'TemplateLiteral':
      return { k: 'tpl', q: node.quasis.map(({ value }) => value.cooked ?? ''), e: node.expressions.map(read) }
    case 'ArrayExpression':
      return { k: 'arr', items: node.elements.map((item) => read(plain(item, node, reader))) }
    case 'ObjectExpression':
      return { k: 'obj', props: node.properties.map((property) => propertyOf(property, reader)) }
    case 'ArrowFunctionExpression': {
      const { body } = node
      if (body.type === 'BlockStatement') break
      return { k: 'fn', ps: node.params.map((parameter) => parameterOf(parameter, reader)), body: read(body) }
    }
    case 'JSXElement':
    case 'JSXFragment':
      return { k: 'jsx', n: reader.markupOf(node) }
  }
  return refuse(reader, node, `A page file has no ${node.type}.`)
}

type Item = ESTree.ArrayExpressionElement | ESTree.Argument

function plain(item: Item, within: ESTree.Expression, reader: Reader): ESTree.Expression {
  if (item === null || item.type === 'SpreadElement')
    return refuse(reader, item ?? within, 'A page file has no spreads.')
  return item
}

function propertyOf(property: ESTree.ObjectPropertyKind, reader: Reader): readonly [string, PageExpression] {
  if (property.type !== 'Property' || property.computed || property.method) {
    return refuse(reader, property, 'A page file has only plain properties.')
  }
  return [keyOf(property.key, reader), expressionOf(property.value, reader)]
}

function keyOf(key: ESTree.PropertyKey, reader: Reader): string {
  if (key.type === 'Identifier') return key.name
  return key.type === 'Literal' ? String(key.value) : refuse(reader, key, 'A page file has only plain property names.')
}

/** After a `?.`, all that follows may find nothing too. */
function isOptional(node: ESTree.Expression): boolean {
  const inner = bare(node)
  if (inner.type === 'CallExpression') return inner.optional || isOptional(inner.callee)
  return inner.type === 'MemberExpression' && (inner.optional || isOptional(inner.object))
}

function chainOf(node: Call | ESTree.MemberExpression, reader: Reader): PageExpression {
  const opt = isOptional(node) && ({ opt: true } as const)
  if (node.type === 'CallExpression') return callOf(node, reader, opt)
  const o = expressionOf(node.object, reader)
  if (node.computed) return { k: 'idx', o, i: expressionOf(node.property, reader), ...opt }
  return { k: 'mem', o, p: node.property.name, ...opt }
}

function callOf(node: Call, reader: Reader, opt: false | { readonly opt: true }): PageExpression {
  const callee = bare(node.callee)
  const given = node.arguments.map((argument) => expressionOf(plain(argument, node, reader), reader))
  if (callee.type === 'Identifier') {
    const key = reader.hooks.get(callee.name)
    if (key !== undefined) return { k: 'hook', n: key }
    if (callee.name === 'cn') return { k: 'cn', a: given }
  }
  if (callee.type === 'MemberExpression' && !callee.computed) {
    const { object, property } = callee
    const owner = object.type === 'Identifier' ? object.name : ''
    if (owner === 'fmt') return { k: 'fmt', f: property.name, a: given }
    const [first] = given
    if (owner === 'Object' && OBJECT_FUNCTIONS.includes(property.name) && first) {
      return { k: 'objfn', f: property.name, a: first }
    }
    return { k: 'call', o: expressionOf(object, reader), m: property.name, a: given, ...opt }
  }
  return refuse(reader, node, 'A page file calls hooks, cn, fmt, and methods of texts and lists.')
}

/** What a component or a function of the page file takes: a value, or some of its keys. */
export function parameterOf(parameter: ESTree.ParamPattern, reader: Reader): PageParameter {
  if (parameter.type === 'Identifier') return { kind: 'id', n: parameter.name }
  if (parameter.type === 'ObjectPattern') return { kind: 'names', names: namesOf(parameter, reader) }
  return refuse(reader, parameter, 'A parameter is a name, or names in braces.')
}

/** Each key with the name that it gets here. */
export const namesOf = ({ properties }: ESTree.ObjectPattern, reader: Reader): (readonly [string, string])[] =>
  properties.map((property) =>
    property.type === 'Property' && property.value.type === 'Identifier'
      ? [keyOf(property.key, reader), property.value.name]
      : refuse(reader, property, 'Names in braces have no defaults and no braces of their own.'),
  )
