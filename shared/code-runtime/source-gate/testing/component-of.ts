/*
 * Turns one stored source text into its component, throwing the link error's message when linking
 * fails.
 */
import type { ComponentType } from 'react'
import { linkPreparedCode } from '../../link'
import { prepareScope } from '../../scope'
import { transformOffThread } from '../../transform'

/** The component that stored code exports. */
export async function componentOf(code: string): Promise<ComponentType> {
  const files = { 'App.tsx': code }
  // The link below is synchronous, so both preparations must be done before it.
  await Promise.all([transformOffThread(files, 'App.tsx'), prepareScope({}, [code])])
  const linked = linkPreparedCode(files, 'App.tsx', {})
  if (!linked.ok) throw new Error(linked.error.message)
  return linked.Component
}
