import type { PluginAPI, PluginObject, types } from '@babel/core'

/** Stored code has a function of this name in its scope, and passes each address through it that leads somewhere. */
export const ADDRESS_GUARD = 'addressWithoutScript'

/** `href` of `location.href`, of `location['href']` and of nothing else. */
export function lastNameOf(node: types.Node | null): string | undefined {
  if (node?.type !== 'MemberExpression' && node?.type !== 'OptionalMemberExpression') return undefined
  const { property, computed } = node
  if (property.type === 'StringLiteral') return property.value
  return property.type === 'Identifier' && !computed ? property.name : undefined
}

const isLocation = (node: types.Node | null) =>
  lastNameOf(node) === 'location' || (node?.type === 'Identifier' && node.name === 'location')

/** What is shown, opened or sent to where they say: a link, a frame, a form. */
const ADDRESSES = ['href', 'src', 'action', 'formAction']

/** Which argument may be an address; -1 where none is. */
function addressAt(callee: types.Node): number {
  const name = lastNameOf(callee) ?? (callee.type === 'Identifier' ? callee.name : '')
  if (['assign', 'replace'].includes(name)) return 'object' in callee && isLocation(callee.object) ? 0 : -1
  return ['open', 'setAttribute', 'setAttributeNS'].indexOf(name)
}

/**
 * `location.href = order.website` would run a script in the page, beside the person's sign-in, if somebody had written one into
 * that order; so would `frame.src = order.document`, without a press. React itself sees to what its elements are given.
 */
export function guardAddresses({ types: t }: PluginAPI): PluginObject {
  const guarded = (address: types.Expression) => t.callExpression(t.identifier(ADDRESS_GUARD), [address])
  return {
    name: 'code-runtime-guard-addresses',
    visitor: {
      AssignmentExpression({ node }) {
        const { left, right, operator } = node
        if (operator === '=' && (ADDRESSES.includes(lastNameOf(left) ?? '') || isLocation(left)))
          node.right = guarded(right)
      },
      'CallExpression|OptionalCallExpression'({ node }) {
        if (!t.isCallExpression(node) && !t.isOptionalCallExpression(node)) return
        const at = addressAt(node.callee)
        const address = node.arguments[at]
        if (t.isExpression(address)) node.arguments[at] = guarded(address)
      },
    },
  }
}
