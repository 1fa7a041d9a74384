/*
 * Shows what is known of the kind that a JSON value names, as rows of facts, or a short note when
 * it names none. Two reads feed the rows: the catalogue, keyed by the kind, and for data a schema
 * check, keyed by the document. Each row takes a read's state and draws loading, failure or result
 * by itself, so a slow or failed read doesn't hold up the others. Data is also drawn as its kind
 * below the facts, while a schema is compared with the registered one.
 */
import { onPersonChange } from '@quendal/auth/custody/person-change'
import { createKindSchemaCache, type DegradedReason, type KindValidation } from '@quendal/content-ir/schema'
import { ShapesGlyph } from '@quendal/icons/glyphs'
import { ownValue } from '@quendal/kit/own-value'
import { isPlainRecord } from '@quendal/kit/unknown-value'
import { KindValueFrontDoor } from '@quendal/rich-content/blocks/app-bindings/values'
import { cutText } from '../panes/cut-text'
import { detectSchemaDocument } from '../schema'
import { JsonPaneBody, JsonSubbar } from '../viewer/bars'
import { JSON_TOKEN_COLORS } from '../viewer/colours'
import type { JsonViewContext } from '../viewer/context'
import { jsonViewerHost } from '../viewer/host'
import { detectJsonKind, type JsonKind } from '../viewer/kind'
import { JSON_MONO_CLASS } from '../viewer/mono'
import { pluralCount } from '../viewer/plural-count'
import { JsonViewModes } from '../viewer/view-modes'
import { compareKindSchemas } from './compare-schemas'
import { Bad, Checking, Details, Fact, Good, Unread } from './facts'
import { type KindCatalogRead, readKindCatalogFor } from './kind-catalog'
import { KindLinksFact } from './kind-links'
import { mismatchesOf } from './mismatches'
import { useShapeComponentState } from './shape-component'
import { type KeyedRead, useKeyedRead } from './use-keyed-read'

/**
 * The tables' module is imported at the first need. The two reasons given here for having no
 * schema are keys of SCHEMA_CHECK_SKIPPED_TEXTS, which words them for the row.
 */
const kindSchemaChecker = createKindSchemaCache({
  async kindSchema(kind) {
    const { getKindInputContractBySlug } = await import('@quendal/content-ir/tables')
    const contract = await getKindInputContractBySlug(kind)
    if (!contract) return { unavailable: 'kind_not_registered' }
    const { emittedJsonSchema, version } = contract
    if (!isPlainRecord(emittedJsonSchema)) return { unavailable: 'schema_unavailable' }
    return { schema: emittedJsonSchema, version: version === null ? null : String(version) }
  },
})
// Access to a kind can differ from person to person, so schemas kept for one must not answer the
// next.
onPersonChange(() => kindSchemaChecker.invalidate())

interface PaneProps {
  ctx: JsonViewContext
}

/** Says what the platform knows of the kind that a value names. */
export function JsonKindPane({ ctx }: PaneProps) {
  // The hooks that read sit in KindFactsPane, so a value that names no kind starts no read.
  const signal = detectJsonKind(ctx.data)
  if (signal) return <KindFactsPane ctx={ctx} signal={signal} />
  return (
    <>
      <JsonSubbar end={ctx.metrics}>
        <JsonViewModes ctx={ctx} />
      </JsonSubbar>
      <JsonPaneBody fill={ctx.fill} maxHeight={ctx.bodyHeight}>
        <p className={`px-3 py-2 text-muted-foreground ${JSON_MONO_CLASS}`}>Not a kind</p>
      </JsonPaneBody>
    </>
  )
}

function KindFactsPane({ ctx, signal: { kind, form } }: PaneProps & { signal: JsonKind }) {
  const isData = form === 'data'
  // For a schema the second key is null and that read stays 'loading' for good. It doesn't show,
  // since SameSchemaFact then takes the place of SchemaMatchFact.
  const catalog = useKeyedRead(kind, () => readKindCatalogFor(kind))
  // The document is another one after each change of the text.
  const check = useKeyedRead(isData ? ctx.document : null, () =>
    kindSchemaChecker.validate(ctx.document.plainValue, kind),
  )
  const slug = (
    <span className="truncate" style={{ color: JSON_TOKEN_COLORS.key }}>
      {cutText(kind)}
    </span>
  )
  // A host may bring its own way of drawing values; the package's is used otherwise.
  const FrontDoor = jsonViewerHost().KindValueFrontDoor ?? KindValueFrontDoor
  // The links stay while the catalogue is loading or has failed, and go once a finished read has
  // no entry.
  return (
    <>
      <JsonSubbar end={slug}>
        <ShapesGlyph className="size-3" />
        <span className="px-1">{isData ? 'Data of a kind' : 'Schema of a kind'}</span>
        <JsonViewModes ctx={ctx} />
      </JsonSubbar>
      <JsonPaneBody fill={ctx.fill} maxHeight={ctx.bodyHeight} className="px-3 py-2">
        <div data-json-kind-facts="" className={JSON_MONO_CLASS}>
          <Fact label="Kind">{slug}</Fact>
          <RegisteredFacts read={catalog} kind={kind} />
          {isData ? <SchemaMatchFact read={check} /> : <SameSchemaFact data={ctx.data} read={catalog} />}
          <ShapeComponentFact kind={kind} />
          {(catalog.status !== 'done' || catalog.value.entry) && <KindLinksFact kind={kind} />}
        </div>
        {isData && (
          <div data-json-kind-render="" className="mt-3">
            <p className="mb-1 text-footnote text-muted-foreground">Drawn as its kind</p>
            <FrontDoor value={ctx.document.plainValue} />
          </div>
        )}
      </JsonPaneBody>
    </>
  )
}

function RegisteredFacts({ read, kind }: { read: KeyedRead<KindCatalogRead>; kind: string }) {
  if (read.status !== 'done') {
    return <Fact label="Registered">{read.status === 'loading' ? <Checking /> : <Unread error={read.error} />}</Fact>
  }
  const { entry, offlineReason } = read.value
  // This is a sure no. When the tables fail and the page doesn't know the kind, readKindCatalogFor
  // rejects, which the branch above shows as unread.
  if (!entry) {
    return (
      <Fact label="Registered">
        <Bad>Not registered</Bad>
      </Fact>
    )
  }
  // Without a row id the page's definition is all there is, hence "Built in" and no Active row.
  // That is also the case offline, where the reason is added below.
  const { dbRowId, label, isActive } = entry
  return (
    <>
      <Fact label="Registered">
        <Good>{dbRowId ? 'Registered' : 'Built in'}</Good>
        {label !== '' && label !== kind && <span className="truncate text-muted-foreground">{label}</span>}
      </Fact>
      {dbRowId && <Fact label="Active">{isActive ? <Good>Active</Good> : <Bad tone="warning">Inactive</Bad>}</Fact>}
      {offlineReason !== null && <Details tone="warning" lines={[`Database not reached: ${offlineReason}`]} />}
    </>
  )
}

/**
 * Typed over every DegradedReason, so a reason added there doesn't compile until it has a text
 * here.
 */
const SCHEMA_CHECK_SKIPPED_TEXTS: Readonly<Record<DegradedReason, string>> = {
  kind_not_registered: 'Not checked: kind not registered',
  schema_unavailable: 'Not checked: the kind has no schema',
  schema_invalid: "Not checked: the kind's schema does not compile",
  catalog_unreachable: 'Not checked: registry not reached',
  kind_not_readable: 'Not checked: no access to this kind',
}

function SchemaMatchFact({ read }: { read: KeyedRead<KindValidation> }) {
  const label = 'Matches schema'
  if (read.status !== 'done')
    return <Fact label={label}>{read.status === 'loading' ? <Checking /> : <Unread error={read.error} />}</Fact>
  const { checked, ok, errors, degradedReason } = read.value
  // Comes before ok, so an unchecked value is never called valid or mismatched. Its errors are
  // then shown as muted remarks.
  if (!checked) {
    return (
      <>
        <Fact label={label}>
          <Bad tone="warning">{degradedReason ? SCHEMA_CHECK_SKIPPED_TEXTS[degradedReason] : 'Not checked'}</Bad>
        </Fact>
        <Details tone="muted" lines={errors} />
      </>
    )
  }
  if (ok) {
    return (
      <Fact label={label}>
        <Good>Valid</Good>
      </Fact>
    )
  }
  // The count includes repeats while the lines don't: one mistake found twice and another found
  // once give "3 mismatches" over two lines.
  const { count, lines } = mismatchesOf(errors)
  return (
    <>
      <Fact label={label}>
        <Bad>{pluralCount(count, 'mismatch', 'mismatches')}</Bad>
      </Fact>
      <Details tone="destructive" lines={lines} />
    </>
  )
}

const MOST_DIFFERENCES = 50

function SameSchemaFact({ data, read }: { data: unknown; read: KeyedRead<KindCatalogRead> }) {
  const label = 'Same schema'
  if (read.status !== 'done')
    return <Fact label={label}>{read.status === 'loading' ? <Checking /> : <Unread error={read.error} />}</Fact>
  const { entry, offlineReason } = read.value
  // RegisteredFacts already says that the kind isn't registered.
  if (!entry) return null
  const here = detectSchemaDocument(data)?.schema
  const registered = entry.emittedJsonSchema
  // Offline entries carry a null schema, so both cases end up here, and offlineReason picks the
  // words that fit.
  if (offlineReason !== null || !here || !isPlainRecord(registered)) {
    const words = offlineReason === null ? 'No registered schema to compare' : 'Not compared: database not reached'
    return (
      <Fact label={label}>
        <Bad tone="warning">{words}</Bad>
      </Fact>
    )
  }
  // The order of the arguments matters, as the lines say "here" for the first and "registered" for
  // the second.
  const differences = compareKindSchemas(here, registered)
  if (differences.length === 0) {
    return (
      <Fact label={label}>
        <Good>Same fields</Good>
      </Fact>
    )
  }
  // Zero or less when all fit. With 53 differences the row says 53, 50 are listed and "3 more"
  // follows.
  const left = differences.length - MOST_DIFFERENCES
  return (
    <>
      <Fact label={label}>
        <Bad tone="warning">{pluralCount(differences.length, 'difference')}</Bad>
      </Fact>
      <Details tone="warning" lines={differences.slice(0, MOST_DIFFERENCES)} />
      {left > 0 && <Details tone="muted" lines={[`${left} more`]} />}
    </>
  )
}

/**
 * One face for each state that useShapeComponentState returns; the keys have to match its words.
 */
const COMPONENT_FACES = {
  checking: <Checking />,
  component: <Good>Has a component</Good>,
  generic: <Bad tone="warning">None (generic view)</Bad>,
  unread: <Unread error="the component registry did not answer" />,
}

/**
 * A component of its own, so a change in the component registry draws this row again and not the
 * whole pane.
 */
const ShapeComponentFact = ({ kind }: { kind: string }) => (
  <Fact label="Shape component">{ownValue(COMPONENT_FACES, useShapeComponentState(kind))}</Fact>
)
