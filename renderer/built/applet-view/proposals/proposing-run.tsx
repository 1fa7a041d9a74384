import type { DirectiveHost } from '@quendal/agents-ui/directives'
import { shownValues, useRecordValues } from '@quendal/agents-ui/directives/record-values'
import type { JobRunView } from '@quendal/applets/contract'
import { serverActionRunner } from '@quendal/artifacts/imports/server-actions'
import type { ContentIrRenderHost } from '@quendal/content-ir/components'
import { dbOverHost } from '@quendal/data'
import type { PageConnection } from '@quendal/data/page/connect-page'
import { getOrMake } from '@quendal/data/remember'
import { ownValue } from '@quendal/kit/own-value'
import { sameValue } from '@quendal/kit/same-value'
import { textFieldOf } from '@quendal/kit/unknown-value'
import { recordRouteFor } from '@quendal/records/entity-refs'
import { bareContentIrHost, ContentIrHostOfPart } from '@quendal/rich-content/blocks/kind-views/content-ir-host'
import { HomeContext } from '@quendal/rich-content/contexts/home'
import { RenderBlockDepthContext } from '@quendal/rich-content/html/sandbox/render-blocks/limits'
import { EntityRefChip } from '@quendal/rich-content/own-resource-chip/entity-ref-chip'
import { type ReactNode, use, useMemo } from 'react'
import { catalogueRunner } from '../../applets/actions/catalogue-runner'
import { createServerActionsClient } from '../../applets/actions/server-actions-client'
import { taskChangeScope, taskChangesHandler } from '../../applets/actions/task-changes'
import { organizationNameIn } from '../../organization-name'
import { RunView } from '../parts/run-view'
import { carriesOut, carryOutWith, explainLostAnswer } from './carry-out'
import { useKeptOutcomes, withNews } from './kept-outcomes'
import { askPersonWith } from './question'
import { isProposedNoun, nameOfProposed, readProposed, recordOrganizationIn } from './records'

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
  const name = nameOfProposed(values)
  const href = recordRouteFor.get(noun)?.(id)
  return name ? <EntityRefChip token={noun} id={id} name={name} href={href} openInNewTab /> : fallback
}

type Applying = ReturnType<typeof withNews>

interface Proposals {
  readonly directives: DirectiveHost
  /** The cards of an answer remember by its `confirm` what has been applied. */
  applyingOf(answer: string | undefined): Applying
}

/** What is new goes into `home`, the organization of the applet. The person may have begun to work in another one since. */
function proposalsOf({ backendClient, transport, organization }: Connection, home: string | undefined): Proposals {
  const db = dbOverHost(backendClient)
  const readRecord: ReadRecord = async ({ noun, id }) => (isProposedNoun(noun) ? readProposed(db, noun, id) : null)
  const recordOrganization = recordOrganizationIn(db)
  const ask = askPersonWith({
    nameOf: async (noun, id) => nameOfProposed(await readRecord({ noun, id }).catch(() => null)),
    async changedSince(noun, id, members) {
      const shown = shownValues(readRecord, { noun, id })
      const now = shown && (await readRecord({ noun, id }).catch(() => null))
      const changed = members.filter((name) => now && !sameValue(ownValue(shown, name), ownValue(now, name)))
      return Object.fromEntries(changed.map((name) => [name, ownValue(now ?? {}, name)]))
    },
    async organizationsElsewhere(action, inputs, references) {
      const [homes, named] = await Promise.all([
        Promise.all(inputs.map((input) => recordOrganization(taskChangeScope(action, input)))),
        // Anybody can let somebody into a project of theirs, to which a task could be moved.
        Promise.all(references.map(({ noun, id }) => readRecord({ noun, id }).catch(() => null))),
      ])
      const here = await organization.ensureOrgId()
      const places = new Set(homes.map((id) => id ?? home ?? here))
      for (const record of named) if (record) places.add(textFieldOf(record, 'organization_id'))
      places.delete(here)
      return [...places].map((place) => organizationNameIn(organization.snapshot(), place) ?? 'another organization')
    },
  })
  const taskChanges = taskChangesHandler({
    recordOrganization,
    organization: () => organization.ensureOrgId(home),
    changes: () => serverActionRunner(transport),
  })
  const actions = catalogueRunner(() => [taskChanges], createServerActionsClient(transport))
  // Without them the card shows what was written, and not what stood there before.
  const valuesOf = async (noun: string, id: string) => (await readRecord({ noun, id }).catch(() => null)) ?? null
  const applying = new Map<string | undefined, Applying>()
  const renderRecord: DirectiveHost['renderRecord'] = ({ noun, id, fallback }) => (
    <ProposedRecord {...{ readRecord, noun, id, fallback }} />
  )
  const explainFailure = explainLostAnswer
  return {
    directives: { carriesOut, ask, explainFailure, readRecord, renderRecord },
    applyingOf: (answer) => getOrMake(applying, answer, () => withNews(carryOutWith({ answer, actions, valuesOf }))),
  }
}

/** By organization, one for all runs of a page. */
const known = new WeakMap<Connection, Map<string | undefined, Proposals>>()

function knownProposals(connection: Connection, home: string | undefined): Proposals {
  const ofConnection = known.get(connection) ?? new Map<string | undefined, Proposals>()
  known.set(connection, ofConnection)
  return getOrMake(ofConnection, home, () => proposalsOf(connection, home))
}

interface ProposingRunProps {
  connection: Connection
  view: JobRunView
}

function RunWithProposals({ connection, view }: ProposingRunProps) {
  const { directives, applyingOf } = knownProposals(connection, use(HomeContext))
  const answer = view.ref?.requestId
  const { confirm, news } = applyingOf(answer)
  const applyState = useKeptOutcomes(answer, news)
  const host = useMemo(
    (): ContentIrRenderHost => ({ ...bareContentIrHost, directives: { ...directives, confirm, applyState } }),
    [directives, confirm, applyState],
  )
  return (
    <ContentIrHostOfPart host={host}>
      <RunView view={view} />
    </ContentIrHostOfPart>
  )
}

/** A run whose answer may propose changes to tasks and projects, which the person can apply. */
export function ProposingRun(props: ProposingRunProps) {
  // A framed page could have its holes pressed by mistake.
  return use(RenderBlockDepthContext) > 0 ? <RunView view={props.view} /> : <RunWithProposals {...props} />
}
