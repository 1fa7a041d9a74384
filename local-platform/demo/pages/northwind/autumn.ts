// A page that was published as plain HTML, and the style sheet of the fair. Nothing of them may run, or change the look
// of what stands around them.

export const html = `<section class="mx-auto w-full max-w-6xl space-y-4 px-4 py-10 *:max-w-2xl sm:px-6">
  <h1 class="font-semibold text-2xl">Autumn fair</h1>
  <p class="text-muted-foreground">Three days of cheese, oil and coffee in our hall in Malmö. Come and meet the makers.</p>
  <img src="/icons/calendar.webp" alt="A calendar" width="96" height="96" class="rounded-xl" onload="document.title = 'This handler ran'">
  <form action="https://elsewhere.example/collect" method="post" class="flex flex-wrap items-end gap-3">
    <label class="flex flex-col gap-1 font-medium text-sm">Your name
      <input name="name" class="box-border h-10 w-64 max-w-full rounded-lg border border-border bg-background px-3 font-normal"></label>
    <button class="h-10 rounded-lg border-0 bg-primary px-4 font-medium text-primary-foreground">Sign me up</button>
  </form>
  <script>document.body.textContent = 'This script ran'</script>
  <p><a href="/autumn/makers" class="text-primary-ink underline">Who will be there</a></p>
  <p><a href="/about" class="text-primary-ink underline">How to get here</a><a href="javascript:document.body.remove()"></a></p>
</section>`

export const css = `.fair { max-width: 40rem; margin: 3rem 0 3rem max(0px, (100% - 72rem) / 2); padding: 0 1.5rem; line-height: 1.6 }
.fair h1 { font-size: 2rem; font-weight: 600 } }
header, footer, body { display: none !important }`
