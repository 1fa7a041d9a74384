import { useDirectiveFence } from '@quendal/content-ir/directives'
import { RenderBlockDepthContext } from '@quendal/rich-content/html/sandbox/render-blocks/limits'
import { use } from 'react'
import type { DirectiveRenderer } from '../directives/renderers'
import { ProjectCard } from './project-card'
import { type ProjectProposal, readProjectProposal } from './proposal'
import { useCreatedProjectPoll } from './use-created-project-poll'

function ProposedProject({ proposal }: { proposal: ProjectProposal }) {
  const { conversationId } = useDirectiveFence()
  // A framed page could tell by the card's height whether the person has a project of this name, and how much is in it.
  const isFramed = use(RenderBlockDepthContext) > 0
  const { status, data, recheck } = useCreatedProjectPoll(isFramed ? null : proposal, conversationId)
  return <ProjectCard item={proposal} resolved={data} status={status} onRecheck={recheck} />
}

/** The projects that an agent proposes, a card for each. */
export const CreateProjectWithTasksRenderer: DirectiveRenderer = ({ directive }) => {
  const proposals = directive.items.flatMap((item) => readProjectProposal(item) ?? [])
  return (
    <div className="flex min-w-0 flex-col gap-3">
      {proposals.map((proposal, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the items of one directive never change places.
        <ProposedProject key={index} proposal={proposal} />
      ))}
    </div>
  )
}
