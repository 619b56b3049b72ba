/*
 * Checks the arguments of the recorder's and the recording devices' operations, one zod tuple for
 * each, so a wrong number of arguments fails as a wrong type does.
 */
import { z } from 'zod'
import { RECORDER_PERMISSIONS } from '../../bridge/recorder/recorder-state'
import { AUDIO_DIRECTIONS } from '../../bridge/recorder/recording-devices-state'
import { type ArgumentSchemas, idArgument as id } from '../backend/argument-schemas'

export const RECORDER_ARGUMENTS = {
  recordCall: z.tuple([id]),
  chooseWorkspace: z.tuple([id]),
  recordAnyway: z.tuple([id]),
  dismissCall: z.tuple([id]),
  requestPermission: z.tuple([z.enum(RECORDER_PERMISSIONS)]),
} satisfies ArgumentSchemas<'recorder'>

/**
 * The device may be null but not left out.
 */
export const RECORDING_DEVICES_ARGUMENTS = {
  choose: z.tuple([z.enum(AUDIO_DIRECTIONS), z.string().nullable()]),
} satisfies ArgumentSchemas<'recordingDevices'>
