import type { DirectiveHost } from '@quendal/agents-ui/directives'
import { useRecordValues } from '@quendal/agents-ui/directives/record-values'
import type { JobRunView } from '@quendal/applets/contract'
import { serverActionRunner } from '@quendal/artifacts/imports/server-actions'
import type { ContentIrRenderHost } from '@quendal/content-ir/components'
import { dbOverHost } from '@quendal/data'
import type { PageConnection } from '@quendal/data/page/connect-page'
import { textFieldOf } from '@quendal/kit/unknown-value'
import { recordRouteFor } from '@quendal/records/entity-refs'
import { bareContentIrHost, ContentIrHostOfPart } from '@quendal/rich-content/blocks/kind-views/content-ir-host'
import { RenderBlockDepthContext } from '@quendal/rich-content/html/sandbox/render-blocks/limits'
import { EntityRefChip } from '@quendal/rich-content/own-resource-chip/entity-ref-chip'
import { type ReactNode, use } from 'react'
import { catalogueRunner } from '../../applets/actions/catalogue-runner'
import { createServerActionsClient } from '../../applets/actions/server-actions-client'
import { taskChangesHandler } from '../../applets/actions/task-changes'
import { RunView } from '../parts/run-view'
import { askPerson, carriesOut, carryOutWith } from './carry-out'
import { isProposedNoun, readProposed, recordOrganizationIn } from './records'

type Connection = Pick<PageConnection, 'backendClient' | 'transport' | 'organization'>
type ReadRecord = NonNullable<DirectiveHost['readRecord']>

interface ProposedRecordProps {
  readRecord: ReadRecord
  noun: string
  id: string
  fallback: ReactNode
}

/** The task or project by its name, which leads to where the web site shows it. */
function ProposedRecord({ readRecord, noun, id, fallback }: ProposedRecordProps) {
  const { values } = useRecordValues(readRecord, { noun, id })
  const name = textFieldOf(values, 'title') || textFieldOf(values, 'name')
  const href = recordRouteFor.get(noun)?.(id)
  return name ? <EntityRefChip token={noun} id={id} name={name} href={href} openInNewTab /> : fallback
}

function directivesOf({ backendClient, transport, organization }: Connection): DirectiveHost {
  const db = dbOverHost(backendClient)
  const readRecord: ReadRecord = async ({ noun, id }) => (isProposedNoun(noun) ? readProposed(db, noun, id) : null)
  const taskChanges = taskChangesHandler({
    recordOrganization: recordOrganizationIn(db),
    organization: () => organization.ensureOrgId(),
    changes: () => serverActionRunner(transport),
  })
  const actions = catalogueRunner(() => [taskChanges], createServerActionsClient(transport))
  return {
    carriesOut,
    ask: askPerson,
    confirm: carryOutWith({
      actions,
      // Without them the card shows what was written, and not what stood there before.
      valuesOf: async (noun, id) => (await readRecord({ noun, id }).catch(() => null)) ?? null,
    }),
    readRecord,
    renderRecord: ({ noun, id, fallback }) => <ProposedRecord {...{ readRecord, noun, id, fallback }} />,
  }
}

/** One for all runs of a page, since the cards remember by it what has been applied. */
const hosts = new WeakMap<Connection, ContentIrRenderHost>()

function hostOf(connection: Connection): ContentIrRenderHost {
  const host = hosts.get(connection) ?? { ...bareContentIrHost, directives: directivesOf(connection) }
  hosts.set(connection, host)
  return host
}

interface ProposingRunProps {
  connection: Connection
  view: JobRunView
}

/** A run whose answer may propose changes to tasks and projects, which the person can apply. */
export function ProposingRun({ connection, view }: ProposingRunProps) {
  const run = <RunView view={view} />
  // A framed page could have its holes pressed by mistake.
  return use(RenderBlockDepthContext) > 0 ? (
    run
  ) : (
    <ContentIrHostOfPart host={hostOf(connection)}>{run}</ContentIrHostOfPart>
  )
}
