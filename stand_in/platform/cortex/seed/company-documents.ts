import { PEOPLE } from '../../company/people'
import { METHOD_DOCUMENTS } from './method-documents'
import { doc, type Entry, folder } from './outline'

/** What stands under Tidewell's company scope. */
export const COMPANY_DOCUMENTS: readonly Entry[] = [
  folder('Handbook', [
    doc(
      'How we work',
      `Tidewell designs how rooms sound. We listen first, measure second and model third.

## Every project has one lead

The lead owns the brief, the budget and the last word on the design. A second acoustician checks every report before it leaves the house.

## The week

- **Monday:** planning call, 30 minutes
- **Wednesday:** no meetings before noon
- **Friday:** listening hour, where somebody plays a room they are working on

## Writing things down

Decisions belong in the client's folder on the day they are made. If it was only said in a call, it wasn't decided.`,
    ),
    doc(
      'Travel policy',
      `Take the train for any journey under six hours. Flights are booked in economy class.

## Allowance

The daily travel allowance is 60 euros. Hotels are paid by the company up to 160 euros a night.

## Instruments

Microphones and calibrators always travel as hand luggage.`,
      { contradicts: 'Expenses FAQ' },
    ),
    doc(
      'Expenses FAQ',
      'The daily travel allowance is 45 euros. Hand in receipts by the fifth of the next month. Daniel pays expenses with the salary.',
    ),
    doc(
      'Holidays and leave',
      'Everybody has 30 days of holiday a year. Tell your project leads four weeks ahead. Up to five days carry over until the end of March.',
    ),
    doc(
      'Hearing protection',
      'Wear ear defenders whenever the sound source runs above 85 dB. The company pays for moulded earplugs and a yearly hearing test.',
    ),
    doc(
      'Working alone on site',
      'Night measurements need a second person or a check-in every hour. Send the site address and your expected end time to the project lead.',
    ),
  ]),
  folder('Know-how', METHOD_DOCUMENTS),
  folder('Onboarding', [
    doc(
      'Your first week',
      `Welcome. Your first week is for listening.

1. Collect your laptop and earplugs from Yusuf.
2. Join a site survey with Tomasz.
3. Sit a listening test with Aiko.
4. Read one finished project from brief to handover.`,
    ),
    doc(
      'Glossary',
      `| Term | Meaning |
| --- | --- |
| T30 | Reverberation time, from a decay of 30 dB |
| C80 | Clarity: early sound against late sound, for music |
| STI | Speech transmission index, from 0 to 1 |
| NR | Noise rating of the background noise |

Reverberation time is how long sound takes to fall by 60 dB after its source stops.`,
    ),
    doc('Who knows what', 'Ask Maren about concert halls, Samuel about machinery noise and Lucía about room models.'),
    doc('Studio tour.mp4', 'A short walk through the office, the listening room and the instrument store.'),
  ]),
  folder('Templates', [
    doc('Survey report template.docx', 'Summary, method, positions, results by octave band, recommendations.'),
    doc('Fee proposal template.docx', 'Scope by work stage, what is excluded, fee, payment plan, terms.'),
    doc('Site visit checklist', '- [ ] Calibrator\n- [ ] Spare batteries\n- [ ] Floor plan\n- [ ] Key holder’s number'),
    doc('Client presentation', 'Twelve slides: the room today, the target, three options, the recommendation.', {
      url: 'https://docs.google.com/presentation/d/tidewell-client-presentation/edit',
    }),
  ]),
  folder(
    'Leadership',
    [
      doc('Salary bands', 'Salary bands are reviewed every January. A senior acoustician starts in band four.'),
      doc('Three-year plan', 'We grow to eighteen people and open a second listening room in Lisbon.'),
      doc('Board minutes, autumn.pdf', 'The board agreed to close Tidewell Instruments and keep its calibration lab.'),
    ],
    { restrictedTo: [PEOPLE.maren, PEOPLE.noor, PEOPLE.daniel] },
  ),
  folder(
    'Shared drive',
    [
      doc('Project photos', '', { url: 'https://drive.google.com/drive/folders/tidewell-project-photos' }),
      doc('Old reports archive', '', { url: 'https://drive.google.com/drive/folders/tidewell-old-reports' }),
    ],
    { isDrive: true },
  ),
  doc('What we stand for', 'A room should sound the way it looks. We say what we measured, also when it is unwelcome.'),
  doc('Office floor plan.png', 'The second floor, with the listening room at its quiet end.'),
]

/** The spaces by name, with what each holds. */
export const SPACE_DOCUMENTS: Readonly<Record<string, readonly Entry[]>> = {
  Projects: [
    doc('Work stages', 'Every project runs through brief, survey, design, site checks and handover.'),
    doc(
      'Checking a report',
      'A second acoustician checks the figures, the units and the advice before a report is sent.',
    ),
    doc('Handover checklist', 'Measure the finished room, compare it with the target, and walk the client through it.'),
    doc('Lessons from last year', 'Visit the site while the ceiling is still open. Most faults were hidden behind it.'),
  ],
  Lab: [
    folder('Measurement methods', [
      doc(
        'Measuring reverberation time',
        `Measure reverberation time with a sine sweep from at least two source positions and six microphone positions.

## Before you start

Close all doors, switch off the ventilation and note the temperature and humidity.

## Positions

Keep microphones 1.2 m above the floor and at least 1 m from any wall.

> If two positions differ by more than ten percent, add two more.`,
        { alsoIn: 'Onboarding' },
      ),
      doc('Speech intelligibility', 'Speech is easy to follow at an STI of 0.6 or more. Measure at seated ear height.'),
      doc('Airborne sound insulation', 'Run pink noise in the source room and average five positions on each side.'),
      doc('Impact noise', 'Place the tapping machine at four positions, at 45 degrees to the joists.'),
      doc('Background noise surveys', 'Log background noise for 24 hours, and leave out periods of rain or wind.'),
      doc('Vibration near railways', 'Fix accelerometers to the slab and record at least twenty passing trains.'),
    ]),
    folder('Instruments', [
      doc('Calibration routine', 'Calibrate each microphone before and after a survey. Drift may not exceed 0.5 dB.'),
      doc('Instrument register.csv', 'Instrument,Serial,Due\nSound level meter,TW-014,March\nCalibrator,TW-021,June'),
      doc('Sound source manual.pdf', 'Let the twelve-sided loudspeaker cool for five minutes after each full sweep.'),
      doc('Packing for flights', 'Batteries go into hand luggage. The customs list lies in the lid of each case.'),
      folder('Certificates', [
        doc('Sound level meter TW-014.pdf', 'Class 1, verified in the spring. All bands are within tolerance.'),
        doc('Calibrator TW-021.pdf', '94.0 dB at 1 kHz, verified in the summer.'),
      ]),
    ]),
    folder('Materials', [
      doc('Absorption coefficients.csv', 'Material,125 Hz,500 Hz,2 kHz\nWood wool,0.15,0.6,0.7\nFelt,0.1,0.7,0.9'),
      doc('Timber diffusers', 'Timber diffusers scatter sound above 500 Hz when their wells are at least 15 cm deep.'),
      doc('Curtains and banners', 'Wool banners absorb most when they hang in folds, 20 cm from the wall.'),
      doc('Washable absorbers', 'Hospitals need absorbers with a sealed face. A thin foil costs little below 2 kHz.'),
    ]),
    folder('Room modelling', [
      doc('Building a room model', 'Leave out details under 30 cm. Fit the model to the survey before changing it.'),
      doc('Listening test protocol', 'Use twelve listeners, hidden references and sessions of at most 25 minutes.'),
      doc('Dry recordings we may use', 'A string quartet, two speakers and a choir, all recorded without reflections.'),
    ]),
  ],
  Marketing: [
    folder('Case studies', [
      doc('A hall that learned to whisper', 'How a new stage canopy let an orchestra hear itself again.'),
      doc('Quiet classrooms on a small budget', 'Ceiling panels halved the reverberation for 40 euros a square metre.'),
      doc('Sleep on the ward', 'Softer doors and quieter alarms gave patients an hour more sleep.'),
    ]),
    folder('Tenders', [
      doc('When we bid', 'We bid when we know the architect, the fee is above 20,000 euros and we have the time.'),
      doc('Reference projects', 'Fourteen halls, thirty-one schools and six hospitals since the company began.'),
      doc('Tender pipeline', 'Open tenders with their deadline, their fee and our chance.', {
        url: 'https://docs.google.com/spreadsheets/d/tidewell-tender-pipeline/edit',
      }),
    ]),
    doc('Tone of voice', 'Write for an architect in a hurry. Give the number, then what it means for the room.'),
    doc('Conference talk draft', 'Why musicians and audiences want different halls.', {
      url: 'https://docs.google.com/document/d/tidewell-conference-talk/edit',
    }),
  ],
  Studio: [
    folder('Finance', [
      doc('Day rates', 'The day rate is 1,150 euros for a senior acoustician and 820 euros for everybody else.'),
      doc('Invoicing', 'Invoices go out at the end of each work stage and are due within 30 days.'),
      doc('Insurance summary.pdf', 'Professional indemnity covers five million euros for each claim.'),
    ]),
    folder('Office', [
      doc('Booking the listening room', 'Book the listening room in the shared calendar. Client sessions come first.'),
      doc('Backups', 'Measurements are copied to the server on the day of the survey and kept for ten years.'),
    ]),
    folder('Suppliers', []),
  ],
}

/** The charity has only just begun to write things down. */
export const CHARITY_DOCUMENTS: readonly Entry[] = [
  folder('Guides for schools', [
    doc('The clap test', 'Clap once in the empty classroom. If you still hear it after a second, write to us.'),
    doc('Cheap fixes that work', 'Felt pads under chairs, a rug, and full bookshelves along the back wall.'),
  ]),
  doc('Who we help', 'Any state school can apply. We visit twelve schools a year and charge nothing.'),
]
