import { Card } from '@quendal/design-system/card'
import { Checkbox } from '@quendal/design-system/checkbox'
import { Button } from '@quendal/design-system/control-button'
import {
  DropdownMenu,
  DropdownMenuContent,
  DropdownMenuItem,
  DropdownMenuTrigger,
} from '@quendal/design-system/dropdown-menu'
import { Input } from '@quendal/design-system/fields'
import { EllipsisGlyph } from '@quendal/icons/glyphs'
import { KindFullScreen, KindFullScreenButton } from '@quendal/rich-content/blocks/full-screen'
import { type KindChatControlsProps, KindChatFrame } from '@quendal/rich-content/blocks/kind-chat'
import { KindStandIn } from '@quendal/rich-content/blocks/kind-stand-in'
import { useStoredBlockState } from '@quendal/rich-content/blocks/state'
import { registerKindHost } from '@quendal/rich-content/host'
import { type ReactNode, useEffect, useState, useSyncExternalStore } from 'react'
import { Example } from '../../example'
import { createPretendBlockStore, type Network } from '../../samples/pretend-block-store'

export const title = 'Kind frames'

const MESSAGE = '5f0c5a52-7d1b-4c1e-9d54-0d6a3c1f2b11'
const RECIPE = {
  __kind: 'cooking_recipe',
  title: 'Caldo verde',
  serves: 4,
  ingredients: ['kale', 'potatoes', 'chouriço'],
}
/**
 * A page that shows whether it was loaded again: its script writes the time of loading, and a
 * reload would change that time and empty the input. The iframe below needs allow-scripts for
 * this, or the time stays blank.
 */
const PAGE = `<body style="margin:0;font:14px sans-serif;background:#f4f4f5;color:#18181b;padding:12px">
  Loaded at <b></b>. Typed words stay: <input aria-label="Words">
  <script>document.querySelector('b').textContent = new Date().toLocaleTimeString()</script>
</body>`
/**
 * Bars uses each number both as a height in percent and as a React key, so the values have to stay
 * within 0 to 100 and differ from one another.
 */
const SALES = [38, 52, 47, 70, 64, 88, 79]

/**
 * Its full-screen button gets no props, so a View belongs inside a KindFullScreen, as in both uses
 * below.
 */
function View({ name, children }: { name: string; children: ReactNode }) {
  return (
    <Card padding="md" gap="sm" className="w-full">
      <header className="flex items-center gap-1">
        <h4 className="min-w-0 flex-1 truncate text-headline">{name}</h4>
        <DropdownMenu>
          <DropdownMenuTrigger asChild>
            <Button variant="quiet" icon={<EllipsisGlyph />} aria-label={`More about ${name}`} />
          </DropdownMenuTrigger>
          <DropdownMenuContent>
            <DropdownMenuItem>By week</DropdownMenuItem>
            <DropdownMenuItem>By month</DropdownMenuItem>
          </DropdownMenuContent>
        </DropdownMenu>
        <KindFullScreenButton />
      </header>
      {children}
    </Card>
  )
}

/**
 * The percentages are measured against the fixed height of the row: 88 fills 88% of it. Without a
 * set height they would have nothing to resolve against, and the bars would collapse.
 */
const Bars = () => (
  <div aria-hidden="true" className="flex h-32 grow items-end gap-2">
    {SALES.map((share) => (
      <div key={share} className="flex-1 rounded-t-sm bg-primary/70" style={{ height: `${share}%` }} />
    ))}
  </div>
)

/** Controls as a host would draw them. */
function ChatControls({ form, label, fullScreen, onRawData, children }: KindChatControlsProps) {
  // The label appears in the 'row' form alone, and the full-screen button just when the frame
  // passes a fullScreen action. The frame's own children stand between them.
  return (
    <div className="flex items-center gap-1 rounded-full bg-background">
      {form === 'row' && label}
      {children}
      {fullScreen && <Button onClick={fullScreen.run}>Full screen</Button>}
      <Button onClick={onRawData}>Data</Button>
    </div>
  )
}

const TASKS = ['Kale, cut into ribbons', 'Four potatoes', 'Olive oil']

function Checklist() {
  // The state is sparse: a task that was never ticked has no entry, which is why the box tests for
  // true. Each change spreads the old state first, or ticking one task would drop the others. The
  // fixed kind, key and message make a checklist that mounts again ask for the same state.
  const { state, set, saved, saveError } = useStoredBlockState<Record<string, boolean>>({
    kind: 'task_list',
    blockKey: 'shopping',
    initial: {},
    messageId: MESSAGE,
  })
  return (
    <div className="flex flex-col gap-1.5">
      {TASKS.map((task) => (
        // biome-ignore lint/a11y/noLabelWithoutControl: the checkbox is the control.
        <label key={task} className="flex items-center gap-2">
          <Checkbox
            checked={state[task] === true}
            onCheckedChange={(checked) => set({ ...state, [task]: checked === true })}
          />
          {task}
        </label>
      ))}
      <p className="text-callout text-label-secondary">
        {saveError ?? (saved === 'saved' ? 'The database has this list.' : 'Only this page has this list.')}
      </p>
    </div>
  )
}

type Store = ReturnType<typeof createPretendBlockStore>

function ChecklistTrial({ store }: { store: Store }) {
  // This copy marks the pressed button, and the store holds the mode that counts. The first value
  // is not sent to the store, so it has to agree with the mode in which a new store begins.
  const [network, setNetwork] = useState<Network>('online')
  // Hiding the checklist unmounts it and drops its component state, so a tick that is there on
  // return came through the stored block state.
  const [isShown, setShown] = useState(true)
  // React calls both functions bare, so they can't rely on "this", and the snapshot has to stay
  // equal between changes, or React would render again without end.
  const saves = useSyncExternalStore(store.subscribe, store.saves)
  return (
    <Example
      title="A checklist over a pretend database"
      note="Go offline, tick, leave, and come back: the tick is still there. Back online it is saved, once."
      className="flex-col items-start gap-3"
    >
      <div className="flex flex-wrap gap-2">
        {(['online', 'slow', 'offline'] as const).map((choice) => (
          <Button
            key={choice}
            aria-pressed={choice === network}
            variant={choice === network ? 'primary' : 'outline'}
            onClick={() => {
              // Both calls are needed: the first redraws the buttons, the second changes how the
              // store behaves.
              setNetwork(choice)
              store.setNetwork(choice)
            }}
          >
            {`Network ${choice}`}
          </Button>
        ))}
        <Button onClick={() => setShown(!isShown)}>{isShown ? 'Leave the message' : 'Come back'}</Button>
      </div>
      {isShown && <Checklist />}
      <p role="status" className="text-callout">
        Writes to the database: {saves}
      </p>
    </Example>
  )
}

export default function KindFrames() {
  // Undefined until the effect below has registered the host. React runs the effects of children
  // before those of their parent, so a checklist drawn at once would start before there was a host
  // to serve it.
  const [store, setStore] = useState<Store>()
  useEffect(() => {
    const created = createPretendBlockStore()
    const takeBack = registerKindHost({
      appName: 'the gallery',
      // Hands out the one client of this store on each call, so that the checklist and the count
      // of writes speak of the same database.
      kindDataClient: () => created.client,
      app: { KindChatControls: ChatControls },
    })
    setStore(created)
    // The registration is tied to this mount. If the effect runs again, it makes a fresh store and
    // a fresh registration.
    return takeBack
  }, [])
  if (!store) return null
  return (
    <>
      <Example
        title="Full screen"
        note="Works by keys alone. Escape closes an open menu first, and then gives focus and place back."
        className="grid items-start gap-4 md:grid-cols-2"
      >
        <KindFullScreen title="Orders by day">
          <View name="Orders by day">
            <Bars />
            <Input aria-label="Note on the orders" placeholder="Note" />
          </View>
        </KindFullScreen>
        <KindFullScreen title="A page of its own">
          <View name="A page of its own">
            <iframe title="Sample page" srcDoc={PAGE} sandbox="allow-scripts" className="h-32 w-full rounded-md" />
          </View>
        </KindFullScreen>
      </Example>
      <Example title="In chat" note="The host’s controls float at the frame’s corner." className="block">
        <KindFullScreen title="Orders of the week">
          <KindChatFrame
            kind="chart"
            settled
            source={JSON.stringify({ __kind: 'chart', values: SALES })}
            fullScreenInMenu
          >
            <Bars />
          </KindChatFrame>
        </KindFullScreen>
      </Example>
      <Example title="No view for this kind" className="max-w-md">
        <KindStandIn kind="cooking_recipe" value={RECIPE} />
      </Example>
      <ChecklistTrial store={store} />
    </>
  )
}
