/*
 * Turns call records from the server into what pages get: member records are taken out, and the
 * pictures found for their avatar addresses are put in. Lookups run side by side, and the results
 * keep the order of the people they belong to.
 */
import type { CallListItem, SentListItem } from '../../bridge/calls/call-list'
import type { CallDetail, SentCallDetail, StructuredItem } from '../../bridge/calls/call-record'
import type { PeoplePhotos } from '../backend/pictures/create-people-photos'

/** Replaces member records with their pictures, since pages fetch nothing themselves. */
export async function listItemWithPhotos(sent: SentListItem, photos: PeoplePhotos): Promise<CallListItem> {
  const { people, peopleMembers, recorderMember, ...item } = sent
  const [recorderPicture, withPictures] = await Promise.all([
    photos.get(recorderMember?.avatarUrl),
    people &&
      Promise.all(
        people.map(async ({ name }, index) => {
          // Names and member records are matched by index, so both lists must keep the same order.
          const picture = await photos.get(peopleMembers?.[index]?.avatarUrl)
          return picture ? { name, picture } : { name }
        }),
      ),
  ])
  return { ...item, ...(withPictures && { people: withPictures }), ...(recorderPicture && { recorderPicture }) }
}

export async function callDetailWithPhotos(sent: SentCallDetail, photos: PeoplePhotos): Promise<CallDetail> {
  const { participantMembers, structuredItems, ...call } = sent
  const [pictures, items] = await Promise.all([
    Promise.all(call.participants.map((_name, index) => photos.get(participantMembers?.[index]?.avatarUrl))),
    Promise.all(structuredItems.map((item) => itemWithPhoto(item, photos))),
  ])
  // The pictures have one entry for each participant, null where none was found: two people of
  // whom only the second has one give [null, picture]. If all are null, the field is left out.
  return {
    ...call,
    structuredItems: items,
    ...(pictures.some((picture) => picture !== null) && { participantPictures: pictures }),
  }
}

async function itemWithPhoto(
  sent: SentCallDetail['structuredItems'][number],
  photos: PeoplePhotos,
): Promise<StructuredItem> {
  // Only action items have an owner to look up here.
  if (sent.section !== 'actionItems') return sent
  const { ownerMember, ...item } = sent
  const ownerPicture = await photos.get(ownerMember?.avatarUrl)
  return ownerPicture ? { ...item, ownerPicture } : item
}
