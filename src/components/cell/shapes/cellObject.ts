import { ActiveSelection, config, FabricObject, InteractiveFabricObject, IText, Textbox } from 'fabric'
import type { ElementKind } from '@/model/elements'
import type { RoadPart } from '@/utils/drawing/tulip/roads'
import './caretKeys'
import { objectHandles, textHandles } from './handles'

/** What an object on a cell's canvas shows. */
export interface CellObjectFields {
  /** The element's `eId`; several objects may show one element. */
  eId?: string
  kind?: ElementKind | 'Sign'
  /** Which line of a tulip it is. */
  part?: RoadPart
}

declare module 'fabric' {
  // eslint-disable-next-line @typescript-eslint/no-empty-object-type -- adds the fields to every object
  interface FabricObject extends CellObjectFields {}
}

// The library keeps the ratio of the start, which zooming the page changes.
config.configure({ devicePixelRatio: undefined })

// A cell redraws in a few milliseconds without the library's bitmap for each object.
FabricObject.ownDefaults.objectCaching = false

/** The frame of a selected object. Lengths are half pixels of the page. */
const VL_OBJECT_DEFAULTS: Partial<InteractiveFabricObject> = {
  cornerSize: 12,
  cornerStyle: 'circle',
  cornerColor: 'red',
  transparentCorners: false,
  borderColor: 'lightgrey',
  borderDashArray: [2, 1],
  borderScaleFactor: 2,
  lockScalingFlip: true,
  centeredRotation: true,
  snapAngle: 1,
}
Object.assign(InteractiveFabricObject.ownDefaults, VL_OBJECT_DEFAULTS)
ActiveSelection.ownDefaults.borderColor = 'red'
// Copying and cutting are events of the browser; for the key of the latter the library calls a function it lacks.
IText.ownDefaults.ctrlKeysMapUp = {}
// A drag over an open text selects letters. The library would take out those that are selected, and lose them.
const { initBehavior } = IText.prototype
IText.prototype.initBehavior = function () {
  initBehavior.call(this)
  this['draggableTextDelegate'].start = () => false
}

// One set for all: making ten handles for every object takes longer than drawing it.
FabricObject.createControls = () => ({ controls: objectHandles })
Textbox.createControls = () => ({ controls: textHandles })
