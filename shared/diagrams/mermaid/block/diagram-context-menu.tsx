/*
 * Wraps a diagram in the application's context menu and adds an entry for each agent that can edit
 * diagrams. Choosing an entry passes that agent to `editWith`, which the block leaves out while
 * the text still arrives. The menu also gets a function that describes the diagram to the editor's
 * scope.
 */
import { ZapGlyph } from '@quendal/icons/glyphs'
import {
  createMermaidEditorScope,
  useDiagramAgents,
  useMermaidEditorManifest,
} from '@quendal/rich-content/blocks/app-bindings/diagrams'
import { NonEditableContextMenu } from '@quendal/rich-content/blocks/app-bindings/menus'
import type { ReactNode } from 'react'
import { MERMAID_EDITOR_SURFACE } from '../runtime/style'
import { featuredDiagramTypes } from '../source/diagram-types'
import type { DiagramAgent, DiagramInCanvas } from './use-diagram-canvas'

interface DiagramContextMenuProps {
  readonly diagram: DiagramInCanvas
  readonly version?: number
  /** Nothing while agents can't change the diagram. */
  editWith?: (agent: DiagramAgent) => unknown
  readonly children: ReactNode
}

/** The application's own context menu, with the agents that it has for diagrams. */
export function DiagramContextMenu({ diagram, version, editWith, children }: DiagramContextMenuProps) {
  const { source, title, type, artifactId, conversationId } = diagram
  const agents = useDiagramAgents()
  // The built-in name stands in while the application supplies no manifest or no surface name.
  const surfaceName = useMermaidEditorManifest()?.surfaceName ?? MERMAID_EDITOR_SURFACE
  // The entries are built even without `editWith`, but their section is added only when there is
  // both a handler and at least one agent.
  const items = agents.map((agent) => ({
    kind: 'item',
    id: `diagram-agent-${agent.agentId}`,
    label: `Edit with ${agent.name}`,
    icon: ZapGlyph,
    onSelect: () => editWith?.(agent),
  }))
  // Passed on as a function, so the scope is built when it is called. An empty title is left out
  // of it altogether.
  const scope = () =>
    createMermaidEditorScope({
      content: source,
      diagram_source: source,
      diagram_type: type,
      ...(title && { diagram_title: title }),
      editor_mode: 'chat-block',
      validation_state: 'unknown',
      available_diagram_types: featuredDiagramTypes().map((featured) => featured.type),
      canvas_item_id: artifactId,
      version,
      conversation_id: conversationId,
    })
  return (
    <NonEditableContextMenu
      sourceFeature="chat"
      surfaceName={surfaceName}
      getApplicationScope={scope}
      contentSource={artifactId ? { type: 'artifact', artifactId } : undefined}
      extraSections={editWith && items.length > 0 ? [{ id: 'diagram-agents', label: 'Diagram', items }] : []}
    >
      {children}
    </NonEditableContextMenu>
  )
}
