import { isUuid } from '@quendal/kit/format'
import type { ServerRecord } from '../turn/state'

/** A tool that the page itself describes. */
interface PageTool {
  readonly name: string
  readonly description: string
  readonly inputSchema: unknown
}

/** Tools that are named, described, or given as they travel. */
export interface ToolSpecs {
  /** Names or ids. */
  readonly registered?: readonly string[]
  readonly inline?: readonly ServerRecord[]
  readonly specs?: readonly ServerRecord[]
}

export interface TurnTools {
  /** Registered tools that the page runs. */
  readonly clientTools?: readonly string[]
  readonly pageTools?: readonly PageTool[]
  readonly tools?: ToolSpecs & {
    /** These take the place of the agent's own. */
    readonly replace?: boolean
  }
}

export interface ToolsWire {
  readonly tools?: readonly ServerRecord[]
  /** Takes the place of the agent's own tools. */
  readonly tools_replace?: readonly ServerRecord[]
}

export function toolSpecsWire({ registered = [], inline = [], specs = [] }: ToolSpecs): ServerRecord[] {
  return [
    ...registered.map((name) => ({
      kind: 'registered',
      name,
      ...(isUuid(name) && { tool_id: name, delegate: false }),
    })),
    ...inline.map((definition) => ({ ...definition, kind: 'inline' })),
    ...specs,
  ]
}

/** Joins tools into one list. Of those with one name the first counts. */
export function joinToolsWire(wire: ToolsWire, replacing?: readonly ServerRecord[]): ToolsWire {
  const taken = new Set<unknown>()
  const joined = [...(replacing ?? []), ...(wire.tools_replace ?? []), ...(wire.tools ?? [])].filter((tool) => {
    const name = tool.name || tool.tool_id
    if (!name) return true
    if (taken.has(name)) return false
    taken.add(name)
    return true
  })
  if (replacing || wire.tools_replace) return { tools_replace: joined }
  return joined.length > 0 ? { tools: joined } : {}
}

export function toolsWire({ clientTools = [], pageTools = [], tools }: TurnTools): ToolsWire {
  const taken = new Set(clientTools)
  const own: ServerRecord[] = Array.from(taken, (name) => ({ kind: 'registered', name, delegate: true }))
  for (const { name, description, inputSchema } of pageTools) {
    if (!name || taken.has(name)) continue
    taken.add(name)
    own.push({ kind: 'inline', name, description, input_schema: inputSchema })
  }
  const specs = tools ? toolSpecsWire(tools) : []
  if (tools?.replace) return joinToolsWire({ tools: own }, specs)
  return own.length + specs.length > 0 ? { tools: [...own, ...specs] } : {}
}
