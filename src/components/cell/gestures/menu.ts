/*
 * Builds and opens the right-click menu of a cell's canvas. A right click first makes the clicked
 * object the selection, then gathers what it hit into one Clicked value, and a row of small
 * functions each turn that into their items or an empty list. What is offered depends on the
 * cell's kind, the element's type and the scene's format. Labels, ticks and enabled states are
 * fixed while the menu is built; the work waits in the click handlers, which hand changes to
 * cell.edit, the store or a helper.
 */
import type { Canvas, FabricObject } from 'fabric'
import { phrase } from '@/configs/i18n'
import { t } from '@/configs/i18nPage'
import { addIcon } from '@/stores/view/icons/addIcons'
import { CANVAS_SCALE, colors } from '@/constants'
import type { LayeredElement, Point, TextElement } from '@/model/elements'
import { arrangeNotes } from '@/utils/drawing/edits/arrangeNotes'
import { changeElement } from '@/utils/drawing/edits/elements'
import { deleteElements } from '@/utils/drawing/edits/deleteElements'
import { changeZ, type ZChange } from '@/utils/drawing/edits/changeZ'
import { arrangeOrganizerNotes } from '@/utils/drawing/edits/organizerNotes'
import { changeSign } from '@/utils/drawing/edits/sign'
import { needsPropertiesForItinerary } from '@/utils/controls/controlEditFields'
import { menuOf, type Menu, type MenuItem } from '@/components/shell/HTMLMenu'
import type { DrawingBase } from '../DrawingBase'
import { iconAddress } from '../render/icon'
import type { Scene } from '../scene'
import { addHandles } from './bending'
import { onCanvasCopy, onCanvasPaste } from './clipboard'
import { deleteSelectedObjects, onCanvasCut } from './keys'
import { showIconProperties } from './properties'
import { withBackground } from './streetImages'
import { dropText, pointIn } from './typing'

const SEPARATOR: MenuItem = { type: 'separator' }

/** The menu of the right mouse button. */
export function bindMenu(cell: DrawingBase, canvas: Canvas): () => void {
  const onContextMenu = (event: MouseEvent) => {
    event.preventDefault()
    event.stopPropagation()
    cell.onSelection()
    const { target } = canvas.findTarget(event)
    // The menu acts on the selection, so that has to be what was clicked.
    if (target && target !== canvas.getActiveObject()) {
      canvas.setActiveObject(target)
      canvas.requestRenderAll()
    }
    const menu = baseContextMenu(cell, canvas, event, target)
    // Without a scene no items are gathered, and an empty menu is not opened; the browser's own
    // stays suppressed all the same.
    if (menu.items.length) menu.popup(event)
  }
  cell.container.addEventListener('contextmenu', onContextMenu)
  return () => cell.container.removeEventListener('contextmenu', onContextMenu)
}

/**
 * What one right click hit, shared by the item builders. On empty canvas there is no object; an
 * object that matches no element of the scene comes without element, so builders test the two
 * separately.
 */
interface Clicked {
  cell: DrawingBase
  canvas: Canvas
  scene: Scene
  event: MouseEvent
  at: Point
  object?: FabricObject
  element?: LayeredElement
}

function baseContextMenu(cell: DrawingBase, canvas: Canvas, event: MouseEvent, object?: FabricObject): Menu {
  const menu = menuOf(event)
  const { scene } = cell
  if (!scene) return menu
  const element = scene.elements.find(({ eId }) => eId === object?.eId)
  const clicked: Clicked = { cell, canvas, scene, event, at: pointIn(canvas, event), object, element }
  // Order here is order on screen. The line, text and property groups close with their own
  // separator, while background, arrange and order open with one, so a group that returns nothing
  // leaves no stray line behind.
  const items = [
    ...signItems(clicked),
    ...lineItems(clicked),
    ...textItems(clicked),
    ...propertyItems(clicked),
    ...clipboardItems(clicked),
    ...(cell.kind === 'notes' ? backgroundItems(clicked) : []),
    ...(cell.kind === 'tulip' ? [] : arrangeItems(clicked)),
    ...orderItems(clicked),
    ...(cell.kind === 'tulip' ? tickItems(clicked) : []),
  ]
  for (const item of items) menu.append(item)
  return menu
}

function signItems({ cell, object, scene }: Clicked): MenuItem[] {
  const { sign } = scene.waypoint.notes
  if (object?.kind !== 'Sign' || !sign) return []
  return [
    {
      label: t('Strikethrough'),
      type: 'checkbox',
      checked: sign.strikethrough === true,
      // The flip starts from the value the sign has at the click, so a missing strikethrough
      // becomes true.
      click: () =>
        cell.edit((waypoint) =>
          changeSign(waypoint, ({ strikethrough }) => ({ strikethrough: !strikethrough })),
        ),
    },
  ]
}

function lineItems({ cell, object, element, scene }: Clicked): MenuItem[] {
  if (!object || (element?.type !== 'Track' && element?.type !== 'Road' && element?.type !== 'ArrowDistance'))
    return []
  const items: MenuItem[] = [
    { label: t('Add Handle'), click: () => addHandles(cell, object, 1) },
    { label: t('Remove Handle'), click: () => addHandles(cell, object, -1) },
    SEPARATOR,
  ]
  if (element.type !== 'Road' || scene.format === 'road_rally') return items
  // Only an explicit false counts as hidden; a road without the field shows its end. The click
  // writes this flag back as the new value: hidden gives showNoGoLine true, shown gives false.
  const hidden = element.showNoGoLine === false
  return [
    ...items,
    {
      label: hidden ? t('Show Line End') : t('Hide Line End'),
      click: () =>
        cell.edit((waypoint) =>
          changeElement(waypoint, cell.kind, element.eId, (road) =>
            road.type === 'Road' ? { ...road, showNoGoLine: hidden } : road,
          ),
        ),
    },
    SEPARATOR,
  ]
}

const BLUE = '#7aedff'

/** Colours of letters, and of the ground behind them; a ground chosen twice goes. */
const TEXT_COLORS: {
  label: string
  style: NonNullable<MenuItem['style']>
  color: string
  ground?: string
}[] = [
  { label: phrase('Yellow'), style: 'highlight', color: 'black', ground: colors.CAP_YELLOW },
  { label: phrase('Red'), style: 'red', color: 'red' },
  { label: phrase('Green'), style: 'green', color: '#44B973' },
  { label: phrase('Blue'), style: 'blueish', color: 'black', ground: BLUE },
  { label: phrase('Light Grey'), style: 'grey', color: '#c2c2c2' },
]

function textItems({ cell, canvas, object, element, at }: Clicked): MenuItem[] {
  if (!object)
    return [{ id: 'Add Text', label: t('Add Text'), click: () => dropText(cell, canvas, at) }, SEPARATOR]
  if (element?.type !== 'Text') return []
  // Writes letters and ground together. Leaving out the second argument clears the ground, so
  // choosing Red on a yellow ground also removes the yellow.
  const paint = (color: string, backgroundColor?: string) => {
    cell.edit((waypoint) =>
      changeElement(
        waypoint,
        cell.kind,
        element.eId,
        (text) => ({ ...text, color, backgroundColor }) as TextElement,
      ),
    )
  }
  const submenu = TEXT_COLORS.map(({ label, style, color, ground }): MenuItem => {
    // Yellow and Blue both have black letters, so only the ground tells which is in use; colours
    // without a ground are told by the letters.
    const checked = ground ? element.backgroundColor === ground : element.color === color
    return {
      label: t(label),
      type: 'checkbox',
      style,
      enabled: true,
      checked,
      // Choosing a ticked Yellow paints black with no ground, which is plain text again. A ticked
      // Red has no ground to drop and is painted red once more.
      click: () => paint(color, checked ? undefined : ground),
    }
  })
  // A text without a colour counts as black, so Reset is enabled only where another colour or a
  // ground can be undone.
  const plain = (element.color ?? 'black') === 'black' && !element.backgroundColor
  submenu.push(SEPARATOR, { label: t('Reset'), enabled: !plain, click: () => paint('black') })
  return [{ label: t('Text Color'), submenu }, SEPARATOR]
}

function propertyItems({ cell, element, event, scene }: Clicked): MenuItem[] {
  if (element?.type !== 'Icon' || element.name === 'Elevation') return []
  if (!element.options && !needsPropertiesForItinerary(element, scene.format)) return []
  // The pane is placed by the right click that opened the menu, not by the click on this item.
  return [{ label: t('Properties'), click: () => showIconProperties(cell, event, element) }, SEPARATOR]
}

function clipboardItems({ cell, canvas, object, element, at }: Clicked): MenuItem[] {
  // The track can't be deleted, copied or cut from here, yet it may still be kept as an icon
  // below, where only a missing object or `keeps` disables the item.
  const enabled = object !== undefined && element?.type !== 'Track'
  const keeps = element?.type === 'Icon' && (element.noReuse === true || element.name === 'RiverNotes symbol')
  return [
    { label: t('Delete'), enabled, click: () => deleteSelectedObjects(cell, canvas) },
    { label: t('Copy'), enabled, click: () => void onCanvasCopy(cell, canvas) },
    { label: t('Cut'), enabled, click: () => void onCanvasCut(cell, canvas) },
    { label: t('Paste'), click: () => void onCanvasPaste(cell, at) },
    SEPARATOR,
    {
      label: t('Copy to My Icons'),
      enabled: object !== undefined && !keeps,
      click: () => void keepSelectionAsIcon(canvas),
    },
  ]
}

/** Keeps the selection as one picture among the user's icons. */
async function keepSelectionAsIcon(canvas: Canvas): Promise<void> {
  const object = canvas.getActiveObject()
  if (!object) return
  // With retina scaling off, the picture's pixels depend on CANVAS_SCALE and not on the screen;
  // the width and height kept beside it leave that factor out.
  const src = object.toDataURL({ format: 'png', multiplier: CANVAS_SCALE, enableRetinaScaling: false })
  const icon = { src, w: object.getScaledWidth(), h: object.getScaledHeight() }
  await addIcon(icon)
}

function backgroundItems({ cell, canvas, element, scene }: Clicked): MenuItem[] {
  const { backgroundImageUrl: shown } = scene.waypoint.notes
  const submenu: MenuItem[] = [
    {
      label: t('Choose Image...'),
      enabled: true,
      click: async () => {
        // Only the first picture is used; when none comes back the background stays as it is.
        const [chosen] = await cell.store.dispatch('addCustomIcon')
        if (chosen) cell.edit((waypoint) => withBackground(waypoint, chosen.src))
      },
    },
  ]
  if (element?.type === 'Icon')
    submenu.push({
      label: t('Use Selected Icon'),
      enabled: true,
      click: () => {
        const src = iconAddress(element, scene.iconAssets)
        // The icon is let go before the edit deletes its element, so no selection is left on
        // something that is gone. Deletion and new background share one edit.
        canvas.discardActiveObject()
        cell.edit((waypoint) => withBackground(deleteElements(waypoint, cell.kind, [element.eId]), src))
      },
    })
  if (shown)
    submenu.push(
      { label: t('Clear'), enabled: true, click: () => cell.edit((waypoint) => withBackground(waypoint)) },
      {
        label: t('Copy To My Icons'),
        enabled: true,
        click: () => void addIcon({ src: shown }),
      },
    )
  return [SEPARATOR, { label: t('Background'), submenu }]
}

function arrangeItems({ cell, scene }: Clicked): MenuItem[] {
  const arrange = () =>
    cell.edit((waypoint) =>
      cell.kind === 'organizerNotes' ? arrangeOrganizerNotes(waypoint) : arrangeNotes(waypoint, scene),
    )
  return [SEPARATOR, { label: t('Arrange Objects'), click: arrange }]
}

const ORDER: [label: string, how: ZChange][] = [
  [phrase('Bring To Front'), 'bringToFront'],
  [phrase('Bring Forward'), 'bringForward'],
  [phrase('Send Backward'), 'sendBackward'],
  [phrase('Send To Back'), 'sendToBack'],
]

function orderItems({ cell, element }: Clicked): MenuItem[] {
  const submenu = ORDER.map(([label, how]): MenuItem => ({
    label: t(label),
    enabled: element !== undefined,
    click: () => element && cell.edit((waypoint) => changeZ(waypoint, cell.kind, element.eId, how)),
  }))
  return [SEPARATOR, { label: t('Arrange'), submenu }]
}

function tickItems({ cell, scene: { waypoint, settings } }: Clicked): MenuItem[] {
  const { showDistanceTickMark: everywhere } = settings
  const here = waypoint.showDistanceTickMark === true
  const rotate: MenuItem = {
    label: t('Rotate Distance Tick'),
    enabled: everywhere || here,
    click: () => cell.store.commit('rotateWaypointTick', waypoint.waypointid),
  }
  // With the setting on, the waypoint's own switch is left out. With it off and no tick here, the
  // menu shows an unticked switch and a disabled rotation.
  if (everywhere) return [rotate]
  return [
    {
      label: t('Show Distance Tick'),
      type: 'checkbox',
      checked: here,
      click: () => cell.store.commit('toggleWaypointShowTick', waypoint.waypointid),
    },
    rotate,
  ]
}
