// Where the tasks of an import go.
import { type Db, listAll, projects, readFirstWhere } from '@quendal/data'
import { actionRunnerOf, newOpId, projectOrganizationOf, type TaskHost, taskOrganizationOf } from '@quendal/data/tasks'
import { errorSentenceOf } from '@quendal/kit/error-sentences'
import { textFieldOf } from '@quendal/kit/unknown-value'

const DRAFT_NAME = 'AI Tasks (Draft)'

export type ImportTarget =
  /** The organization's one project for such tasks, made when it is first needed. */
  | { readonly kind: 'draft' }
  | { readonly kind: 'new'; readonly name: string }
  | { readonly kind: 'existing'; readonly projectId: string; readonly organizationId?: string | null }

export interface ProjectPlace {
  readonly projectId: string
  readonly organizationId: string
}

export interface ProjectChoice {
  readonly id: string
  readonly name: string
  readonly organizationId: string
}

/** What the person knows the project by. */
export function projectNameOf(target: ImportTarget, projects: readonly ProjectChoice[]): string {
  if (target.kind === 'draft') return DRAFT_NAME
  if (target.kind === 'new') return target.name
  // Another picker may offer projects that this one has not read.
  return projects.find(({ id }) => id === target.projectId)?.name ?? 'the project you chose'
}

/** Why nothing could be imported, in words. */
export class ImportRefusal extends Error {
  override readonly name = 'ImportRefusal'

  constructor(
    message: string,
    /** The reason is that there is no organization that the tasks could go to. */
    readonly isOfOrganization: boolean,
    cause: unknown,
  ) {
    super(message, { cause })
  }
}

/**
 * The projects that the person may see, the last changed first. In an application these are its organization's alone: its answers
 * belong nowhere else, and its code could read the names of other projects on the page.
 */
export async function listProjects(db: Db, home?: string): Promise<ProjectChoice[]> {
  const rows = await listAll(db, projects.projects, (all) => (home ? all.eq('organization_id', home) : all), {
    columns: ['id', 'name', 'organization_id'],
    orderBy: { column: 'updated_at', ascending: false },
  })
  return rows.map(({ id, name, organization_id }) => ({ id, name, organizationId: organization_id }))
}

async function oldestDraft(db: Db, organizationId: string): Promise<string | undefined> {
  const draft = await readFirstWhere(
    db,
    projects.projects,
    (rows) => rows.eq('name', DRAFT_NAME).eq('organization_id', organizationId),
    { columns: ['id'], orderBy: { column: 'created_at', ascending: true } },
  )
  return draft?.id
}

async function createProject(host: TaskHost, organizationId: string, name: string): Promise<string> {
  try {
    const runner = await actionRunnerOf(host)
    const { row, error } = await runner.run('project.create', organizationId, { name }, newOpId())
    const id = textFieldOf(row, 'id')
    if (id) return id
    throw new Error(error || 'Failed to create project')
  } catch (failure) {
    console.error('Error creating project:', failure)
    throw new ImportRefusal(errorSentenceOf(failure) ?? 'The project was not made.', false, failure)
  }
}

/** Finds the project, or makes it. Whatever stands in the way is thrown as an `ImportRefusal`. */
export async function placeOf(host: TaskHost, target: ImportTarget): Promise<ProjectPlace> {
  try {
    const own =
      target.kind === 'existing'
        ? target.organizationId || (await projectOrganizationOf(host, target.projectId))
        : undefined
    const organizationId = await taskOrganizationOf(host, own).catch((failure) => {
      throw new ImportRefusal(errorSentenceOf(failure) ?? 'Create an organization first', true, failure)
    })
    if (target.kind === 'existing') return { projectId: target.projectId, organizationId }
    const draft = target.kind === 'draft' ? await oldestDraft(host.db, organizationId) : undefined
    const name = target.kind === 'draft' ? DRAFT_NAME : target.name
    return { projectId: draft ?? (await createProject(host, organizationId, name)), organizationId }
  } catch (failure) {
    if (failure instanceof ImportRefusal) throw failure
    console.error('Import into Tasks: the project could not be found', failure)
    const sentence = errorSentenceOf(failure) ?? 'The project could not be found or made.'
    throw new ImportRefusal(sentence, false, failure)
  }
}
