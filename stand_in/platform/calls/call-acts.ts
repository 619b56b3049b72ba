import type { Line, Script } from './call-scripts'

/**
 * What a meeting is made of between its beginning and its end: each act is about one subject, and a long call goes
 * through many. 0 leads, 1 is a colleague, 2 is the client. `{…}` is filled in for each act.
 */
export const ACTS: Readonly<Record<Script, readonly (readonly Line[])[]>> = {
  client: [
    [
      [
        1,
        'Let us go on to {room}. The sound hangs in the air for {seconds} seconds there, and for people who talk to each other we would want less than {target}.',
      ],
      [2, 'I never had a number for it. I only know that everybody leaves with a headache after half an hour.'],
      [
        1,
        'That is the number. You raise your voice to be heard, the next table does the same, and after ten minutes the whole room shouts.',
      ],
      [0, 'We can halve it with the ceiling alone. It is the largest surface, and nobody leans a ladder against it.'],
      [2, 'The ceiling has lamps, sprinklers and the air ducts. Is there any room left between them?'],
      [
        1,
        'About two thirds. We have drawn around the lamps, and the ducts get a sleeve, which makes them quieter, too.',
      ],
      [2, 'Fine. Put it on the list, and tell me early if the electrician has to come.'],
    ],
    [
      [
        2,
        'There is one more thing about {room}. In the afternoon you can hear the street in it, the lorries most of all.',
      ],
      [
        0,
        'We noticed. We left a recorder there overnight: {level} decibels on average, and a good deal more whenever the traffic light turns green.',
      ],
      [2, 'Would new windows help? We have been promised new windows for years.'],
      [1, 'With half of it. The other half comes through the ventilation, which is an open door as far as sound goes.'],
      [
        0,
        'A silencer in the duct costs a tenth of the windows. I would start there, measure again, and then talk about glass.',
      ],
      [2, 'That is the first time that somebody talks me out of spending money.'],
      [0, 'We will make up for it elsewhere, don’t worry.'],
    ],
    [
      [
        0,
        'What should it look like in {room}? So far we have drawn everything in plain gray, because the model knows nothing else.',
      ],
      [2, 'Not gray, please. We have spent two years getting rid of gray.'],
      [
        1,
        'Wood with fine slots, then, or stretched cloth. The wood gives a little of the high notes back, so that voices stay clear. The cloth keeps them.',
      ],
      [2, 'And what happens when somebody puts a bag, a bicycle or a child against it?'],
      [1, 'The wood gets a scratch and the cloth gets a stain. Below the shoulder I would always take the wood.'],
      [2, 'Wood below, cloth above. And I want to touch both before anybody orders anything.'],
      [0, 'You will have samples on your desk by {day}, and they stay there for as long as you like.'],
    ],
    [
      [2, 'Now the question that my director will ask first. What does {room} cost us, with everything?'],
      [
        0,
        'Around {money} euros with the fitting. I would keep a tenth aside, because nobody has looked behind that wall since it was built.',
      ],
      [2, 'And if we only do half of it this year?'],
      [
        1,
        'Then do the back wall first. It gives you most of the effect, and the rest can follow without taking anything down again.',
      ],
      [0, 'We can write the offer in two parts. You sign one of them, and show the other to the board.'],
      [2, 'Two parts is good. The board likes to say no to something.'],
    ],
    [
      [
        0,
        'When could we get into {room} with a ladder? We need {weeks} days without anybody in it, and they don’t have to be in a row.',
      ],
      [2, 'That is harder than the money. It is booked every day until the end of the month, and most evenings.'],
      [1, 'We can work at night if there is somebody with a key. It is quieter for the measurements anyway.'],
      [2, 'Our caretaker would do it for a cake. I am serious, he has a price list.'],
      [0, 'Then write down one cake, and we take the nights from {day} on.'],
      [1, 'We clean up before seven each morning. You will only notice because it sounds different.'],
    ],
    [
      [
        1,
        'I would like to play you something. This is {room} as it is today, with two people talking at the far end. Tell me when you can follow them.',
      ],
      [2, 'I hear that they are talking. I couldn’t tell you in which language.'],
      [1, 'And this is the same conversation with the panels in. Same voices, same distance, nothing turned up.'],
      [2, 'Oh. That is not fair. He is talking about his holiday, and I can hear that he is bored by it.'],
      [0, 'That is the moment we work for. May we use that sentence in the report?'],
      [2, 'Only if you leave out whose holiday it was.'],
    ],
    [
      [
        2,
        'May I be honest? We had somebody here four years ago who promised the same for {room}. They hung foam on the wall, and nothing changed.',
      ],
      [0, 'Was it thin, dark foam, with little pyramids?'],
      [2, 'Exactly that. We still have three boxes of it in the cellar.'],
      [
        1,
        'It takes away the hiss and leaves the rumble, so a room gets dull instead of quiet. It is right for a cupboard, and wrong for anything larger.',
      ],
      [
        0,
        'We will put a number into the contract: {target} seconds, measured by anybody you like. If we miss it, we come back at our own cost.',
      ],
      [2, 'That I can show to people. Thank you.'],
    ],
    [
      [0, 'Who uses {room} most, and when? We tend to plan for the loudest hour and forget the other nine.'],
      [
        2,
        'In the morning it is nearly empty. From eleven on there are forty people, and on Fridays somebody plays the piano.',
      ],
      [
        1,
        'Then a curtain would be worth a thought. Open for the piano, closed for the forty people, and no electricity in it.',
      ],
      [2, 'Who closes it? If it is nobody’s job, it stays open until it falls down.'],
      [1, 'We had that in a library. They hung up a small sign, “for more quiet, pull”, and the readers did the rest.'],
      [2, 'I like that. People here can read, most of them.'],
    ],
  ],
  planning: [
    [
      [0, '{project} next. Where are we, and what do you need from the rest of us?'],
      [
        1,
        'The drawings are done and the numbers are in. What is missing is an answer about the ceiling height, and I have asked for it twice.',
      ],
      [0, 'Shall I call them? Sometimes it helps if somebody calls who doesn’t know the details.'],
      [
        1,
        'Please do. Ask for the height under the beams, not the one in the brochure. There are forty centimetres between the two.',
      ],
      [0, 'Height under the beams. You will have it by {day}.'],
    ],
    [
      [1, 'With {project} I am two days behind. The scanner was on another site, and I did not want to guess.'],
      [0, 'Is anybody waiting for it?'],
      [1, 'Their architect, from {day} on. If I get the scanner tomorrow, nobody will ever know.'],
      [
        0,
        'Take it tomorrow, then, and tell them today all the same. I would rather be two days late than be found out.',
      ],
      [1, 'I will write two lines after this call.'],
    ],
    [
      [0, 'There is a mail from {project}. They like the report, and they would like it to be half as long.'],
      [1, 'Which half did they like?'],
      [0, 'The one with the pictures. I think they mean it well.'],
      [
        1,
        'Then the tables move to the back, and every chapter starts with the sentence that we would say on the phone.',
      ],
      [0, 'Could we do that in all our reports? I have wanted to read one to the end for years.'],
      [1, 'I will make a template out of it. Give me until {day}.'],
    ],
    [
      [
        0,
        'Who goes to {project} in person this time? It is a long day, and the train back leaves at nine in the evening.',
      ],
      [1, 'I can go. I know the way, I know the caretaker, and I know which door sticks.'],
      [0, 'You went the last two times. Would you take somebody along who has never seen one of these?'],
      [1, 'Gladly. Somebody has to hold the other end of the tape, and that is how all of us started.'],
      [0, 'Good. I will book two tickets, and a seat for the loudspeaker.'],
    ],
    [
      [
        1,
        'A question about {project}. They ask whether we could look after the stage lighting, too. I know a little about it, but only a little.',
      ],
      [0, 'No. We say that we know somebody, and we do know somebody.'],
      [1, 'It would be another {money} euros.'],
      [0, 'And a year of phone calls about lamps. Let us stay the people who know about sound.'],
      [1, 'I was hoping that you would say that.'],
    ],
    [
      [0, 'The invoice for {project} is still open. Does anybody know whether they are unhappy, or only slow?'],
      [
        1,
        'Only slow. Their accountant left, and the new one starts next week. They told me over lunch, a little embarrassed.',
      ],
      [0, 'Then we leave them in peace until then. A reminder would cost us more than it brings.'],
      [1, 'I will mention it on {day}, at the very end, when everybody has their coat on.'],
    ],
    [
      [0, 'How full is your week? Be honest, there is no prize for it.'],
      [
        1,
        'Full until Thursday, and after that it depends on {project}. If they move the date, I can take something over.',
      ],
      [0, 'What would you give away first, if you could?'],
      [1, 'The travel bookings. I spend more time on trains that I don’t take than on those that I do.'],
      [0, 'I will take them. I like timetables.'],
    ],
    [
      [
        1,
        'One idea from {project} that we should keep. We sent them a small recorder a week before we went there, and half of our questions were answered by the time we arrived.',
      ],
      [0, 'What did it cost?'],
      [1, 'The postage and a battery. They hung it up themselves.'],
      [0, 'Then it goes into the checklist, as the first line. Who writes it in?'],
      [1, 'I do, right after this. Otherwise it stays a good idea for ever.'],
    ],
  ],
  review: [
    [
      [0, 'Next curve: {room}, both positions. The solid one is from the front, the dashed one from the last row.'],
      [1, 'They part company at {hertz} hertz. Up to there you could lay one over the other.'],
      [0, 'Is that the room, or did somebody stand in front of the microphone?'],
      [1, 'I was alone in there, and I was under the table. It is the room.'],
      [0, 'What is behind the last row?'],
      [1, 'A glass door. It has been there since the spring, and nobody told us.'],
      [0, 'Then we write “measured with the door closed”, and we do it once more with the door open.'],
    ],
    [
      [1, 'In {room} the background was louder than our signal in the lowest band. I would throw that band away.'],
      [0, 'What was it?'],
      [1, 'A refrigerator. It starts every eleven minutes, runs for four, and hums at {hertz} hertz.'],
      [0, 'Could we measure between two of its naps?'],
      [1, 'I did, the second time. The good run has the number seven, and the others are only there for the record.'],
      [0, 'Rename it, please. In a year nobody will remember why seven is the good one.'],
    ],
    [
      [
        0,
        'I listened to {room} on headphones last night, with my eyes closed. On paper it is perfect, and I did not like it.',
      ],
      [1, 'What was wrong with it?'],
      [0, 'It was like talking into a coat. You say something, and the room doesn’t answer.'],
      [1, 'We took out a little too much above {hertz} hertz. That is where a room tells you how large it is.'],
      [0, 'Can we give some of it back?'],
      [1, 'Every third panel turned around, with the hard side out. It costs nothing, and it even looks intended.'],
      [0, 'Let us listen to that on {day}, all of us, before anybody sees a curve.'],
    ],
    [
      [
        1,
        'A word about the small loudspeaker. Since {room} it rattles at {hertz} hertz, very softly, and only when it lies on its side.',
      ],
      [0, 'Is it in our results?'],
      [1, 'In two of them, by less than half a decibel. I marked both.'],
      [0, 'Who can open it without making it worse?'],
      [1, 'I can. It is one screw, and I know which one, because I did not tighten it.'],
      [0, 'Thank you for saying so. That saves us a week.'],
    ],
    [
      [
        0,
        'For {room} the model says {target} seconds, and we measured {seconds}. That is more than I like to explain.',
      ],
      [1, 'The model has the carpet from the catalogue. The real one is older than I am.'],
      [0, 'How do you put an old carpet into the model?'],
      [1, 'You measure a piece of it. There is some left in the cellar, and they said that we may cut off a corner.'],
      [0, 'Do that. And let us keep the number, because this will not be our last old carpet.'],
    ],
    [
      [
        0,
        'How do we say it in the report? “The speech transmission index in {room} is 0.48” is true, and nobody will read on.',
      ],
      [1, '“In the last third of the room, people miss every fifth word.”'],
      [0, 'Is that right?'],
      [
        1,
        'It is what came out when we tried it with twenty people. The index says the same, but it was not in the room.',
      ],
      [0, 'Then the sentence goes to the top, and the index behind it, in brackets.'],
      [1, 'And a small drawing, with the last third in a darker gray.'],
    ],
  ],
}

/** What acts are about. Each act takes the next of every list. */
export const SUBJECTS: Readonly<Record<string, readonly string[]>> = {
  room: [
    'the entrance hall',
    'the large meeting room',
    'the corridor on the first floor',
    'the canteen',
    'the stairwell',
    'the small studio',
    'the waiting area',
    'the room next to the lift',
    'the workshop',
  ],
  project: [
    'Harbour Hall',
    'the conservatory',
    'Alameda School',
    'the library in Kiyose',
    'Larkfield Hospital',
    'the hotel in Lisbon',
    'Grain Street',
  ],
  seconds: ['1.4', '1.9', '1.1', '2.3', '1.6'],
  target: ['0.8', '0.6', '0.7', '0.9'],
  level: ['44', '41', '47', '39', '52'],
  hertz: ['250', '125', '400', '63', '800'],
  money: ['6,800', '12,000', '4,200', '9,500', '15,000'],
  weeks: ['two', 'three', 'four'],
  day: ['Thursday', 'Monday', 'Friday', 'Wednesday', 'Tuesday'],
}
