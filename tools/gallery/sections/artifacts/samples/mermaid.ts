/*
 * One flowchart with its title in front matter, a loop from the reminder back to the decision, and
 * a link on a node.
 */
import type { ArtifactSample } from '../sample'

const ORDER = `---
title: How an order goes
---
flowchart LR
  A[Order] --> B{Paid?}
  B -- yes --> C[Pack and send]
  B -- not yet --> D[Remind]
  D --> B
  click C href "https://northwind.example/parcels"`

const samples: readonly ArtifactSample[] = [{ title: 'Mermaid diagram', type: 'mermaid', content: ORDER }]

export default samples
