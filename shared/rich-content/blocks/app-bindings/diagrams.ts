/*
 * Binds what diagrams ask of the host, each with the answer a block gets when the host lacks it.
 * The editor manifest alone is read straight from the host's record, with no fallback.
 */
import { useHostCapability } from '../../host/store'
import { bindHostHook } from './bind'
import { nothing } from './fallbacks'

const NO_PREFERENCES = Object.freeze({})
const NO_AGENTS = Object.freeze([])

export const useMermaidPreferences = bindHostHook(
  'useMermaidPreferences',
  () => NO_PREFERENCES,
  'mermaid uses default preferences',
)
/**
 * The fallback is itself a hook, so it answers a setter that does nothing; callers can call the
 * result either way.
 */
export const useSetMermaidPreferences = bindHostHook(
  'useSetMermaidPreferences',
  () => nothing,
  'mermaid preferences are not saved',
)
export const useDiagramAgents = bindHostHook('useDiagramAgents', () => NO_AGENTS, 'no AI actions on diagrams')
export const createMermaidEditorScope = bindHostHook('createMermaidEditorScope', nothing, 'no AI actions on diagrams')
export const useCheckOutputSchema = bindHostHook(
  'useCheckOutputSchema',
  nothing,
  'schemas are not checked against providers',
)

export const useMermaidEditorManifest = () => useHostCapability('app')?.mermaidEditorManifest
