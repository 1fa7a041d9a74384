import { Pages } from '@quendal/applets/react'

export default function OrderDesk() {
  return (
    <main className="mx-auto w-full max-w-6xl p-4 sm:px-6">
      <h1 className="pb-3 font-semibold text-xl">
        Order Desk <span className="font-normal text-muted-foreground">Northwind Traders</span>
      </h1>
      <Pages />
    </main>
  )
}
