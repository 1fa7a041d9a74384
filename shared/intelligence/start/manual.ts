/*
 * Turns a manual run as its caller writes it into the definition that the engine sends. Tools and
 * the output schema are converted; the other fields pass through, with empty lists dropped.
 */
import { isRecord, stringOrEmpty, textFieldOf } from '@quendal/kit/unknown-value'
import { type ToolSpecs, toolSpecsWire } from '../context/tools-wire'
import type { ManualDefinition } from '../engine/send-request'
import type { ManualRun } from './request'

/** Asks the model for answers of this schema; null for what is no schema. */
export function responseFormatOfOutputSchema(outputSchema: unknown) {
  if (!isRecord(outputSchema)) return null
  // Takes a bare schema or a wrapper that holds `name` and `schema`.
  const schema = isRecord(outputSchema.schema) ? outputSchema.schema : outputSchema
  const { properties } = schema
  const kind = textFieldOf(isRecord(properties) ? properties.__kind : undefined, 'const')
  // A wrapper's name comes first, then the constant of the `__kind` property. So an empty name
  // with a `__kind` of "quiz" gives "quiz". The `name` of a bare schema is not looked at.
  const name = (schema === outputSchema ? '' : stringOrEmpty(outputSchema.name)) || kind || 'structured_output'
  return { type: 'json_schema', json_schema: { name, schema, strict: true } }
}

const filled = <Item>(list: readonly Item[] | undefined) => (list && list.length > 0 ? list : undefined)

/** The definition of a manual run as the engine takes it. */
export function manualDefinitionWire({ tools, outputSchema, ...definition }: ManualRun): ManualDefinition {
  const { messages, mcpServers, promptBlocks, agentId, agentIsVersion } = definition
  const specs = isRecord(tools) ? toolSpecsWire(tools as ToolSpecs) : []
  const responseFormat = responseFormatOfOutputSchema(outputSchema)
  // The fields after the spread must stay after it, since an undefined there overrides the
  // caller's empty list, or an `agentIsVersion` that has no agent.
  return {
    ...definition,
    messages: filled(messages),
    mcpServers: filled(mcpServers),
    promptBlocks: filled(promptBlocks),
    agentIsVersion: agentId && agentIsVersion ? true : undefined,
    ...(specs.length > 0 && { tools: specs }),
    ...(responseFormat && { responseFormat }),
  }
}
