/*
 * Each command here writes one roadbook setting through editSettingCommand, with a callback that
 * ignores the old value, so running it on a setting that already has the value does not flip it.
 */
import { CoordFormat, TrackColor } from '@/model/types'
import type { HundredthsStyle } from '@/model/types'
import type { Command } from './command'
import { editSettingCommand } from './editSetting'

export const setTrackColorCommand = (color: TrackColor = TrackColor.fia): Command =>
  editSettingCommand('trackColor', () => color)

/**
 * Without an argument this sets degrees with decimal minutes, whatever format was there before.
 */
export const toggleCoordFormatCommand = (
  format: CoordFormat = CoordFormat.degrees_decimal_minutes,
): Command => editSettingCommand('coordFormat', () => format)

export const setHundredthsStyleCommand = (style: HundredthsStyle): Command =>
  editSettingCommand('hundredthsStyle', () => style)

/** Null takes the picture away. */
export const setHeaderImageCommand = (image: string | null): Command =>
  editSettingCommand('customHeaderImage', () => image)

export const setQRCodeImageCommand = (image: string | null): Command =>
  editSettingCommand('customQRCodeImage', () => image)
