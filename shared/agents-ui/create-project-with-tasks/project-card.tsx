/*
 * Draws one card for a proposed project and swaps in the created project's values once the lookup
 * has resolved. One hook works out how the project can open, and its result decides whether the
 * title is plain text, a link or a button, and whether there is a footer. The title's press area
 * is stretched over the whole card, while the task list and the footer are raised above it to take
 * their own presses. A host can open the project in place, navigate to it or replace the footer's
 * link, and without any of these a usable address still works as an ordinary link.
 */
import { Badge } from '@quendal/design-system/badge'
import { Card } from '@quendal/design-system/card'
import { Button } from '@quendal/design-system/control-button'
import { Skeleton } from '@quendal/design-system/loaders'
import { Spinner } from '@quendal/design-system/spinner'
import { CalendarGlyph, ChevronRightGlyph, TriangleAlertGlyph } from '@quendal/icons/glyphs'
import { shortUtcDate } from '@quendal/kit/format-time'
import { isScriptAddress, openWindow } from '@quendal/kit/outbound'
import { WebPageLink } from '@quendal/records/entity-refs/web-page-link'
import { bindHostComponent } from '@quendal/rich-content/blocks/app-bindings/bind'
import { RichContentInline } from '@quendal/rich-content/rich-content/rich-content-inline'
import { type MouseEvent, type ReactNode, useTransition } from 'react'
import { countOfItems } from '../directives/card-words'
import { useAppNavigate, useOpenItemPresentation, useOpenTaskEditor } from '../host/bindings'
import { useWebHref } from '../host/web-href'
import { referenceGlyph } from '../reference/glyphs'
import type { CreatedProject } from './find-created-project'
import type { ProjectProposal } from './proposal'
import { CreatedTaskRow, ProposedTaskRow } from './task-rows'
import type { LookupStatus } from './use-created-project-poll'

/**
 * Declaration merging adds this control's props to the interface of the shared module, so that the
 * binding below is typed by its name.
 */
declare module '@quendal/rich-content/blocks/app-bindings/app-record' {
  interface AppPartProps {
    /** Offers the ways in which a page opens: here, in a window of its own, and the like. */
    WindowOpenControl: { href: string | null; onOpen?(): unknown; fallback?: ReactNode }
  }
}

const WindowOpenControl = bindHostComponent(
  'WindowOpenControl',
  ({ fallback }) => fallback,
  'a project opens by a plain link',
)

const ProjectGlyph = referenceGlyph('project')

/**
 * Encoding keeps the id within one path segment: "a/b" gives "/projects/a%2Fb" rather than a
 * deeper path.
 */
const projectPath = ({ id }: CreatedProject) => `/projects/${encodeURIComponent(id)}`

/** How the created project opens; nothing while it can't. */
function useProjectLink(project: CreatedProject | null, about: string | null) {
  // All hooks run before the early return below, because their order must stay the same when the
  // project turns from null into a real one.
  const openInPlace = useOpenItemPresentation()
  const navigate = useAppNavigate()
  const web = useWebHref(project && projectPath(project))
  const [isOpening, startOpening] = useTransition()
  // A script address counts as no address at all, so it reaches neither an anchor nor a new
  // window. If the host can't open in place either, the card then opens nothing.
  const address = web && !isScriptAddress(web.href) ? web : null
  if (!project || !(openInPlace || address)) return null

  const open = openInPlace && (() => openInPlace('project', project.id, { name: project.name, about }))
  // Exists only for an address inside the app and a host that can navigate. Otherwise it stays
  // undefined, and the browser follows the anchor itself.
  const follow =
    address && !address.external && navigate
      ? () =>
          startOpening(async () => {
            // Awaited within the transition, so that `isOpening` holds until the navigation has
            // settled and the card shows a spinner in place of its chevron.
            await navigate(address.href)
          })
      : undefined
  // A null `href` implies that `open` is set, since the guard above has returned when both were
  // absent.
  return { href: address?.href ?? null, isExternal: address?.external === true, open, follow, isOpening }
}

type ProjectLink = NonNullable<ReturnType<typeof useProjectLink>>

/** Also runs for the keyboard. A click that asks for a tab of its own is the browser's. */
function pressOf({ href, isExternal, open, follow }: ProjectLink) {
  // The opener in place comes first, then a new window for an external address, then navigation
  // within the app.
  return (event: MouseEvent) => {
    // Applies only where there is an address. The button drawn without one has nothing for the
    // browser to open, so a click with a modifier key still opens in place.
    if (href !== null && (event.metaKey || event.ctrlKey)) return
    const press = open ?? (isExternal ? () => openWindow(href, '_blank', 'noopener') : follow)
    // Leaves the event alone, so that a plain anchor keeps its normal navigation. Cancelling
    // before this check would make such a link dead.
    if (!press) return
    event.preventDefault()
    press()
  }
}

/** The card's name. Where the project opens, it is what opens it, and takes the presses on the whole card. */
function Title({ name, link }: { name: string; link: ProjectLink | null }) {
  // Links in the name are drawn as text, as a link inside the anchor or button below would be
  // nested interactive content.
  const text = <RichContentInline source={name} links="text" />
  const look = 'wrap-anywhere min-w-0 text-headline'
  if (!link) return <span className={look}>{text}</span>
  // The overlay fills the nearest positioned ancestor, which is the card with its `relative`
  // class. Positioning the title or a wrapper between them would shrink the press area to that
  // element.
  const stretched = `${look} text-start text-foreground no-underline outline-none after:absolute after:inset-0 after:rounded-[inherit] focus-visible:after:outline-2 focus-visible:after:outline-ring`
  // A real anchor where there is an address keeps the browser's own ways of opening a link. A
  // button serves when the project opens only in place.
  return link.href !== null ? (
    <a href={link.href} className={stretched} onClick={pressOf(link)}>
      {text}
    </a>
  ) : (
    <button type="button" className={stretched} onClick={pressOf(link)}>
      {text}
    </button>
  )
}

/**
 * Unlike the title, the footer's own link never opens in place: it leads to the project's page
 * even where the host has an opener for records.
 */
function Footer({ link }: { link: ProjectLink }) {
  const { href, isExternal, open, follow } = link
  const Anchor = isExternal ? WebPageLink : 'a'
  const anchor = href !== null && (
    <Anchor
      href={href}
      className="focus-ring inline-flex min-h-7 items-center gap-1 rounded-md text-primary-ink hover:underline"
      onClick={(event) => {
        // Without `follow`, or with a modifier key held, the browser handles the address. Only a
        // plain click within the app is taken over.
        if (event.metaKey || event.ctrlKey || !follow) return
        event.preventDefault()
        follow()
      }}
    >
      Open project workspace
      <ChevronRightGlyph className="size-3.5" />
    </Anchor>
  )
  // Raised above the title's overlay, which would otherwise take the presses meant for this
  // control.
  return (
    <div className="relative z-1 self-start">
      <WindowOpenControl href={href} onOpen={open ?? follow} fallback={anchor || null} />
    </div>
  )
}

export interface ProjectCardProps {
  item: ProjectProposal
  resolved: CreatedProject | null
  status: LookupStatus
  onRecheck(): Promise<void>
}

/** A project that an agent proposes, and the real one as soon as it exists. */
export function ProjectCard({ item, resolved, status, onRecheck }: ProjectCardProps) {
  // The status decides: a project handed in with any other status is ignored, and the card keeps
  // showing the proposal.
  const project = status === 'resolved' ? resolved : null
  const isPolling = status === 'polling'
  // Each value falls back to the proposal by itself. An empty description or slug falls back too,
  // whereas a date does so only when it is null or absent.
  const description = project?.description || item.description
  const slug = project?.slug || item.slug
  const start = project?.startDate ?? item.start_date
  const end = project?.targetDate ?? item.end_date
  const link = useProjectLink(project, description)
  const openTask = useOpenTaskEditor()
  // Counts the real tasks once the project exists, so a project without tasks hides the section
  // even if the proposal listed some.
  const count = project ? project.tasks.length : item.tasks.length

  // An end date shows only next to a start date. Task rows get an opener only if the host has a
  // task editor, and are disabled otherwise.
  return (
    <Card
      size="sm"
      padding="sm"
      interactive={link !== null}
      data-project-status={status}
      className="relative flex w-full max-w-2xl flex-col gap-3 text-callout transition duration-200 ease-out motion-reduce:transition-none starting:translate-y-1 starting:opacity-0"
    >
      <div className="flex min-w-0 items-start gap-3">
        <span className="flex size-8 shrink-0 items-center justify-center rounded-lg bg-muted text-muted-foreground">
          {isPolling ? <Spinner size="sm" /> : <ProjectGlyph className="size-4" />}
        </span>
        <div className="flex min-w-0 flex-1 flex-col gap-1">
          <div className="flex min-w-0 flex-wrap items-center gap-x-2 gap-y-1">
            <Title name={project?.name || item.name} link={link} />
            <Badge variant="neutral">Project</Badge>
            <span role="status" className="flex items-center gap-1.5 text-muted-foreground">
              {isPolling && (
                <>
                  <Spinner size="xs" />
                  Creating…
                </>
              )}
              {project && <span className="text-success-ink">Ready</span>}
            </span>
          </div>
          {description ? (
            <p className="wrap-anywhere line-clamp-3 text-muted-foreground">
              <RichContentInline source={description} links="text" />
            </p>
          ) : (
            isPolling && <Skeleton shape="line" width="md" />
          )}
          {(slug || start) && (
            <div className="flex min-w-0 flex-wrap gap-1.5">
              {slug && <Badge variant="outline-muted">/{slug}</Badge>}
              {start && (
                <Badge variant="outline-muted">
                  <CalendarGlyph />
                  {shortUtcDate(start, start)}
                  {end && ` → ${shortUtcDate(end, end)}`}
                </Badge>
              )}
            </div>
          )}
        </div>
        {link &&
          (link.isOpening ? (
            <Spinner size="sm" tone="muted" />
          ) : (
            <ChevronRightGlyph className="mt-1 size-4 shrink-0 text-muted-foreground" />
          ))}
      </div>
      {status === 'exhausted' && (
        <div className="flex flex-wrap items-start gap-x-3 gap-y-2 rounded-lg border border-warning/30 bg-warning/5 px-3 py-2">
          <TriangleAlertGlyph className="mt-0.5 size-4 shrink-0 text-warning-ink" />
          <span className="min-w-40 flex-1">
            Nothing has been created yet — no project by this name exists. A project is written only once this action is
            approved.
          </span>
          <Button onClick={() => void onRecheck()}>Check again</Button>
        </div>
      )}
      {count > 0 && (
        <section className="relative z-1 flex min-w-0 flex-col gap-1.5">
          <h4 className="flex gap-2 text-callout">
            <span className="font-medium">Tasks</span>
            <span className="text-muted-foreground">{countOfItems(count)}</span>
          </h4>
          <ul className="flex min-w-0 flex-col gap-1">
            {project
              ? project.tasks.map((task) => (
                  <CreatedTaskRow
                    key={task.id}
                    task={task}
                    {...(openTask && { onOpen: (taskId) => openTask({ taskId }) })}
                  />
                ))
              : item.tasks.map((task, index) => (
                  // biome-ignore lint/suspicious/noArrayIndexKey: proposed tasks never change places.
                  <ProposedTaskRow key={index} task={task} index={index} />
                ))}
          </ul>
        </section>
      )}
      {link && <Footer link={link} />}
    </Card>
  )
}
