/*
 * Asks the host for an agent's definition and reduces it to variable names and context policies.
 * The answer is taken as unknown data: unusable records are dropped one by one, and an unreadable
 * answer as a whole gives null. Readings are shared for each reader and agent version, and a
 * failed one is forgotten so that a later start can try again.
 */
import { normalizeVariableDefinition } from '@quendal/content-ir/directives'
import { isRecord, textFieldOf } from '@quendal/kit/unknown-value'
import type { ServerRecord } from '../../turn/state'

const CONTEXT_POLICY_TYPES: readonly string[] = [
  'text',
  'file_url',
  'json',
  'db_ref',
  'user',
  'org',
  'workspace',
  'project',
  'task',
  'variable',
]

/** A context value that an agent declares. */
interface ContextPolicy {
  readonly key: string
  readonly label?: string
  readonly description?: string
  readonly type?: string
}

export interface AgentDeclarations {
  /** The names of its variables. */
  readonly variables: readonly string[]
  readonly policies: readonly ContextPolicy[]
}

interface AgentVersion {
  readonly agentId: string
  readonly versionId?: string
}

/** The host's way to an agent's definition. */
export interface RunTierReader {
  read(agent: AgentVersion): unknown
}

const recordsOf = (value: unknown): readonly ServerRecord[] => (Array.isArray(value) ? value.filter(isRecord) : [])

/**
 * Gives a list of one or none, so that `flatMap` drops a slot without a key.
 */
function policyOf(slot: ServerRecord): ContextPolicy[] {
  const [key, label, description, type] = ['key', 'label', 'description', 'type'].map((name) => textFieldOf(slot, name))
  if (!key) return []
  // An unknown type is left out, and `mapScope` then derives one from the value.
  const isKnown = type !== undefined && CONTEXT_POLICY_TYPES.includes(type)
  return [{ key, ...(label && { label }), ...(description && { description }), ...(isKnown && { type }) }]
}

async function readDeclarations(runTier: RunTierReader, agent: AgentVersion): Promise<AgentDeclarations | null> {
  const answer = await runTier.read(agent)
  if (!isRecord(answer) || answer.readable !== true || !isRecord(answer.runTier)) return null
  const { variable_definitions: variables, context_policies: policies } = answer.runTier
  return {
    variables: recordsOf(variables)
      .map((definition) => textFieldOf(normalizeVariableDefinition(definition), 'name'))
      .filter((name) => name !== ''),
    policies: recordsOf(policies).flatMap(policyOf),
  }
}

/**
 * Weak keys let the readings go together with their reader, and two readers never share an answer.
 */
const readings = new WeakMap<RunTierReader, Map<string, Promise<AgentDeclarations | null>>>()

/** What an agent declares; null when that can't be known. It is read once. */
export async function agentDeclarations(
  runTier: RunTierReader,
  agent: AgentVersion,
): Promise<AgentDeclarations | null> {
  const ofTier = readings.get(runTier) ?? new Map<string, Promise<AgentDeclarations | null>>()
  readings.set(runTier, ofTier)
  const key = `${agent.agentId}@${agent.versionId ?? ''}`
  // The promise is stored before it is awaited, so starts that overlap share one read. A null
  // answer is kept as well, since only a rejection clears the entry.
  const reading = ofTier.get(key) ?? readDeclarations(runTier, agent)
  ofTier.set(key, reading)
  try {
    return await reading
  } catch (failure) {
    ofTier.delete(key)
    const without = 'the page sends only what was mapped'
    console.error(`[engine] the declarations of agent ${agent.agentId} could not be read: ${without}`, failure)
    return null
  }
}
