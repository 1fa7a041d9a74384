import { useCanvasOpenGuard } from '@quendal/rich-content/blocks/app-bindings/artifacts'
import { useOpenInCanvas } from '@quendal/rich-content/canvas'
import type { MermaidStyle } from '../runtime/style'

/** An agent that can change diagrams. */
export interface DiagramAgent {
  readonly agentId: string
  readonly name: string
}

export interface DiagramInCanvas {
  readonly source: string
  readonly title?: string
  readonly type: string
  readonly typeLabel: string
  readonly style: MermaidStyle
  readonly artifactId?: string
  readonly messageId?: string
  readonly conversationId?: string
  readonly taskId?: string
}

/** Opens the diagram in the canvas, alone or with an agent beside it. Nothing where no canvas can open. */
export function useDiagramCanvas(diagram: DiagramInCanvas) {
  const { isCanvasAvailable } = useCanvasOpenGuard()
  const { available, disabledReason, openInCanvas } = useOpenInCanvas()
  if (!isCanvasAvailable || !available) return undefined

  const { source, title, type, typeLabel, style, artifactId, messageId, conversationId } = diagram
  const open = (agent?: DiagramAgent) =>
    openInCanvas({
      blockType: 'mermaid',
      title: title ?? typeLabel,
      data: source,
      content: source,
      ...{ artifactId, messageId, conversationId },
      taskId: diagram.taskId ?? (messageId ? `mermaid:${messageId}` : undefined),
      metadata: {
        sourceMessageId: messageId,
        canvasItemId: artifactId,
        conversationId,
        ...(agent && { openAiRail: true, aiAgentId: agent.agentId, aiAgentName: agent.name }),
        mermaid: { diagramType: type, ...(title && { title }), ...style },
      },
    })
  return { open, disabledReason }
}
