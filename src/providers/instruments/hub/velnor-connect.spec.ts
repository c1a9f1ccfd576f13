/*
 * Runs the hub driver against simulated serial instruments that share one simulated air
 * conditioner, and checks what arrives in the engine, the driver's status and the dialogs. The
 * connection and search tests go through the serial link and move fake time forward, since
 * settling, requests and time limits hang on timers. The message tests skip the link and hand text
 * straight to the parser and the router. Each test builds its own bench, so sequence numbers,
 * device lists and engine data start afresh.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { AirConditioner } from '../../../../local/instruments/air-conditioner';
import { SerialWorld, type SerialInstrument } from '../../../../local/instruments/bluetooth-world';
import { tarnicReceiver, velnorManifold } from '../../../../local/instruments/velnor-hub';
import { loadXmlReader } from '../../../platform/xml-reader/load-xml-reader';
import { packet, probeBench, seededRandom } from '../instruments.fixture';
import { VelnorConnect } from './velnor-connect';

/**
 * Loaded once, before any test runs and while timers are still real; the benches share it.
 */
const reader = await loadXmlReader();

/**
 * The system decides how requests are encoded and how the first hub is searched for, so tests of
 * either choose it here. Both hubs are in reach on the same serial world, which lets a test change
 * from one to the other.
 */
function hubBench(system: 'android' | 'ios' = 'android') {
  const { engine, dialogs } = probeBench();
  const serial = new SerialWorld();
  const unit = new AirConditioner();
  const manifold = velnorManifold(unit, serial);
  const receiver = tarnicReceiver(unit, serial);
  serial.add(manifold, receiver);
  const hub = new VelnorConnect({
    serial,
    device: { onDevice: true, system },
    engine,
    dialogs,
    loadXmlReader: async () => reader,
  });
  // Collects what the observables emit, so that a test can check how often something was announced
  // and not just that it was.
  const lost: boolean[] = [];
  const told: boolean[] = [];
  hub.disconnect_observable.subscribe((value) => lost.push(value));
  hub.device_info_observable.subscribe((value) => told.push(value));
  /** One chunk as the serial link delivers it. */
  const receive = async (chunk: string): Promise<void> => {
    // Does what the serial subscription does with a chunk, but without its check that the link is
    // still the current one, so no connection is needed. A parse that rejects fails the test here,
    // where the driver would log a warning.
    const message = await hub.parseXML(chunk);
    if (message) hub.routes(message);
  };
  // Empty attributes count as present, so this passes the check that all eight fields are there.
  // Leaving one out would make the driver ignore the answer.
  const information = (model: string): string =>
    `<Velnor><ACK><DI Model="${model}" BTVer="" Cert="" DateCode="" HW="" SN="" Ver="" ZBVer=""/></ACK></Velnor>`;
  // The position in the list becomes the device number, so the second id is device 1 and its
  // elements start with Z1.
  const probes = (...ids: string[]): string =>
    `<Velnor><ACK><ZL>${ids.map((id, n) => `<ZDev Name="" Dev="${n}" DevID="${id}" Addr=""/>`).join('')}</ZL></ACK></Velnor>`;
  return { hub, engine, dialogs, serial, unit, manifold, receiver, lost, told, receive, information, probes };
}

/**
 * The async variant also lets promises settle between timers, which the chain of writes, parsing
 * and routing needs. With 0 ms it serves to flush work that is already due.
 */
const after = (ms: number) => vi.advanceTimersByTimeAsync(ms);

beforeEach(() => {
  // Has to come before a bench connects, or the driver's timers would be real ones that `after`
  // cannot move.
  vi.useFakeTimers();
  // Requests that fail to reach a hub are logged as warnings, which is expected in the tests that
  // cut the power.
  vi.spyOn(console, 'warn').mockImplementation(() => undefined);
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

describe('a connection', () => {
  it.each(['manifold', 'receiver'] as const)('of the %s brings the running system into the engine', async (which) => {
    const { hub, engine, unit, told, ...instruments } = hubBench();
    const device = { id: 'a', address: instruments[which].address };
    const connecting = hub.connect(device);
    await after(200);
    await expect(connecting).resolves.toBe(device);
    await after(4000);
    // The streams are started as soon as the link has settled and the two questions follow 100 ms
    // later. One Strt, twelve ZStart, DIGet and ZGet make 15 requests, which is also the last
    // sequence number.
    expect(instruments[which].requests).toEqual(['Strt', ...Array<string>(12).fill('ZStart'), 'DIGet', 'ZGet']);
    expect(hub.seq).toBe(15);
    expect(told).toEqual([true]);
    const { readings } = unit;
    const expected = {
      pressure_evaporator: readings.lowPressure,
      pressure_condenser: readings.highPressure,
      temperature_suction_line_condenser: readings.suctionLine,
      temperature_liquid_line: readings.liquidLine,
      temperature_discharge_line: readings.dischargeLine,
      temperature_outdoor_dry_bulb: readings.outdoorAir,
      temperature_entering_dry_bulb: readings.returnAir,
      relative_humidity_entering: readings.returnHumidity,
      temperature_leaving_dry_bulb: readings.supplyAir,
      relative_humidity_leaving: readings.supplyHumidity,
      pressure_static_total_external: readings.supplyStatic - readings.returnStatic,
    };
    // One decimal place means a tolerance of 0.05, which leaves room for rounding in the frames
    // and for unit conversion.
    for (const [key, value] of Object.entries(expected))
      expect(Number(engine.data[key as keyof typeof expected]), key).toBeCloseTo(value, 1);
    expect(Number(engine.data.superheat)).toBeCloseTo(10, 0);
  });

  // The wish to disconnect is noted before the request is written, so the loss that follows clears
  // the flag and opens no dialog. That is why the flag is expected to be false again at the end.
  it('that the app ends leaves silently, with every value that the hub wrote', async () => {
    const { hub, engine, dialogs, manifold } = hubBench();
    void hub.connect({ address: manifold.address });
    await after(4000);
    const leaving = hub.disconnect({ id: 'a' });
    await after(100);
    await expect(leaving).resolves.toEqual({ id: 'a' });
    expect([hub.status, hub.forcedDisconnect, hub.deviceInfo, dialogs.said]).toEqual([null, false, {}, []]);
    expect(engine.data.pressure_evaporator).toBeNull();
    expect(engine.source.pressure_evaporator).toBeNull();
    // A timer left behind would later send requests over a link that is gone.
    expect(vi.getTimerCount()).toBe(0);
  });

  // The first loss uses up the flag set by `disconnectFirst`. If it stayed set, the second loss,
  // caused by the power, would be silent as well.
  it('that the hub ends at the app’s wish is no loss, and the next loss is told again', async () => {
    const { hub, dialogs, serial, manifold } = hubBench();
    void hub.connectFirst(manifold.address);
    await after(4000);
    hub.disconnectFirst();
    await after(100);
    expect([hub.status, dialogs.said]).toEqual([null, []]);
    void hub.connectFirst(manifold.address).catch(() => undefined);
    await after(4000);
    serial.power(manifold.address, false);
    expect(dialogs.said).toEqual(['Disconnected']);
  });

  // The link is up within 200 ms, the streams start 1,000 ms after that and the two questions go
  // out another 100 ms on. The times therefore crowd around 1,100 to 1,300 ms, where a loss meets
  // pending timers, half-sent requests or answers under way.
  it.each([100, 200, 1155, 1220, 1260, 1300, 2500])('lost after %i ms leaves no timer and no value', async (ms) => {
    const { hub, engine, serial, manifold } = hubBench();
    // The catch is attached at once, because an early loss rejects the promise while time is being
    // moved on.
    const outcome = hub.connect({ address: manifold.address }).catch(() => 'failed');
    await after(ms);
    serial.power(manifold.address, false);
    await after(100);
    expect(vi.getTimerCount()).toBe(0);
    await outcome;
    expect([hub.status, hub.deviceInfo, hub.deviceList]).toEqual([null, {}, []]);
    expect(Object.values(hub.map).every((device) => device === null)).toBe(true);
    expect(Object.values(engine.source)).not.toContain('Velnor Model 410M');
    // The same driver must be able to start over: anything left of the lost link would show in
    // this second connection.
    serial.power(manifold.address, true);
    void hub.connect({ address: manifold.address });
    await after(4000);
    expect(engine.source.pressure_evaporator).toBe('Velnor Model 410M');
  });

  // Parsing is asynchronous, so a message can be finished after its link has gone. Were it still
  // routed, the hub's information would come back right after the reset and the next connection
  // would not announce its own.
  it('drops a message that is still being read when the link breaks', async () => {
    const { hub, serial, manifold, told } = hubBench();
    void hub.connect({ address: manifold.address });
    await after(1000);
    let finish = (): void => undefined;
    // Holds each chunk until `finish` is called. It stands in for the whole of `parseXML`, so it
    // strips the first and last character itself before reading.
    vi.spyOn(hub, 'parseXML').mockImplementation(
      async (chunk) => (await new Promise<void>((resolve) => (finish = resolve)), reader.parse(chunk.slice(1, -1))),
    );
    // Together with the 1,000 ms above this reaches 1,290 ms, when the questions have just gone
    // out.
    await after(290);
    serial.power(manifold.address, false);
    finish();
    await after(0);
    expect([hub.deviceInfo, told]).toEqual([{}, []]);
  });

  // The promise is rejected at 5 s, but the attempt stays the current one. When the link comes up
  // after 6 s the start-up runs as usual, although the caller has already been told of the
  // failure.
  it('that takes longer than 5 s is given up, and used when it comes up after all', async () => {
    const { hub, engine, serial, manifold, receiver, told } = hubBench();
    // Bound before the spy replaces it, so that the delayed call, and later the direct one, reach
    // the real simulation.
    const connect = serial.connect.bind(serial);
    vi.spyOn(serial, 'connect').mockImplementation((...call) => void setTimeout(() => connect(...call), 6000));
    const outcome = hub.connect({ address: manifold.address }).catch((error: unknown) => error);
    await after(5001);
    await expect(outcome).resolves.toMatch(/^The connection to the device could not be established\. .*pair\.$/);
    await after(5000);
    expect([hub.status, engine.source.pressure_condenser]).toEqual(['connected', 'Velnor Model 410M']);

    // The user has tried once more, with the other hub.
    vi.mocked(serial.connect).mockImplementation(connect);
    void hub.connect({ address: receiver.address });
    await after(4000);
    // The second announcement shows that opening the new link has reset what the late one left
    // behind; otherwise the information would count as already announced.
    expect([hub.deviceInfo.model, told.length]).toEqual(['Tarnic Model 410C', 2]);
    expect(engine.source.pressure_condenser).toBe('Tarnic Model 410C');
  });

  // The failure belongs to a link that has been replaced, so it may settle its own promise but
  // must not open a dialog, change the status or reset the second connection.
  it('is not disturbed by the late failure of an earlier attempt', async () => {
    const { hub, dialogs, serial, manifold } = hubBench();
    let fail = (): void => undefined;
    // Only the first call is held back; the second attempt goes to the real simulation.
    vi.spyOn(serial, 'connect').mockImplementationOnce((_address, _onUp, onDown) => void (fail = onDown));
    const first = hub.connect({ address: manifold.address }).catch(() => 'failed');
    await after(5001);
    await expect(first).resolves.toBe('failed');
    void hub.connect({ address: manifold.address });
    await after(4000);
    fail();
    expect([hub.status, hub.deviceInfo.model, dialogs.said]).toEqual(['connected', 'Velnor Model 410M', []]);
  });
});

describe('the search for the first hub', () => {
  const silent = (address: string, name: string): SerialInstrument => ({
    id: address,
    address,
    name,
    onText: () => undefined,
  });

  // "Manifold 2" is passed over because that name must match to its end. With three hubs the last
  // failure makes tried equal found, so one dialog appears and the status is cleared. With six the
  // search stops after five, the counts never meet, and the status stays at connecting without a
  // dialog.
  it.each([
    [3, ['Device Not Found'], null],
    [6, [], 'connecting'],
  ] as const)('of %i that do not answer', async (count, said, status) => {
    const { hub, dialogs, serial } = hubBench();
    const names = ['Manifold', 'Vn1', 'Tarnic 2', 'Vn3', 'Vn4', 'Vn5'].slice(0, count);
    const paired = [silent('x', 'Manifold 2'), ...names.map((name) => silent(name, name))];
    vi.spyOn(serial, 'list').mockResolvedValue(paired);
    const tried = vi.spyOn(serial, 'connect');
    // Not awaited, since a search without success returns a promise that never settles.
    void hub.listConnectionsFirst();
    await after(5000);
    expect(tried.mock.calls.map(([address]) => address)).toEqual(names.slice(0, 5));
    expect([dialogs.said, hub.status]).toEqual([said, status]);
  });

  it('goes on to the one that answers', async () => {
    const { hub, dialogs, serial, manifold } = hubBench();
    serial.add(silent('Vn0', 'Vn0'));
    // The first entry has an address that is not in the serial world, so its attempt fails. One of
    // two has then been tried, which keeps the failure silent and lets the loop go on to the
    // manifold.
    vi.spyOn(serial, 'list').mockResolvedValue([silent('gone', 'Vn0'), manifold]);
    const found = hub.listConnectionsFirst();
    await after(1000);
    await expect(found).resolves.toBe(true);
    expect([dialogs.said, hub.status]).toEqual([[], 'connected']);
  });

  it('says so when nothing is paired', async () => {
    const { hub, dialogs, serial } = hubBench();
    vi.spyOn(serial, 'list').mockResolvedValue([]);
    void hub.listConnectionsFirst();
    await after(0);
    expect([dialogs.said, hub.status]).toEqual([['Device Not Found'], null]);
  });
});

// Each bench has a new driver, so both requests carry sequence number 1 and differ in their
// encoding alone.
it('a request is a framed message, in Base64 on Android', () => {
  const frame = '\x02<Velnor>\r\n\t<Rqst Seq="1">\r\n\t\t<Stop />\r\n\t</Rqst>\r\n</Velnor>\x03';
  expect(hubBench('ios').hub.request('Stop')).toBe(frame);
  expect(hubBench('android').hub.request('Stop')).toBe(btoa(frame));
});

describe('what the hub tells of itself', () => {
  it('is taken whole or not at all, and announced once', async () => {
    const { hub, receive, information, told } = hubBench();
    // Six of the eight fields are missing here, so neither the information nor the label is set.
    await receive('<Velnor><ACK><DI Model="Velnor Model 410M" SN="1"/></ACK></Velnor>');
    expect([hub.deviceInfo, told]).toEqual([{}, []]);
    await receive(information('Velnor Model 410M'));
    await receive(information('Tarnic Model 410C'));
    // The later answer replaces the first, but the announcement is not repeated.
    expect([hub.deviceInfo.model, told]).toEqual(['Tarnic Model 410C', [true]]);
  });

  it('gives each value the first probe of its kind', async () => {
    const { hub, receive, probes } = hubBench();
    const humidity = 'Corvane-WP1-RH';
    // Device 0 takes the three high-side values, which leaves none for device 1. Device 2 takes
    // the entering pair. Device 3 has an id that matches no known kind, so device 4 gets the
    // leaving pair and device 5 nothing. All six are still listed.
    await receive(probes('Corvane-WP2-P40', 'Corvane-WP1-P40', humidity, 'Corvane-WP3-RH', humidity, humidity));
    expect(hub.deviceList).toHaveLength(6);
    expect(hub.map).toMatchObject({
      pressure_condenser: '0',
      temperature_discharge_line: '0',
      pressure_evaporator: null,
      relative_humidity_entering: '2',
      temperature_entering_dry_bulb: '2',
      relative_humidity_leaving: '4',
      temperature_leaving_dry_bulb: '4',
    });
  });

  it('lists its devices once, however often it is asked', async () => {
    const { hub, receive, probes } = hubBench();
    await receive(probes('Corvane-WP1-RH'));
    // Device 0 comes a second time and is skipped as known. Without that check it would also take
    // the leaving humidity, which was still free.
    await receive(probes('Corvane-WP1-RH', 'Corvane-WP1-MAN'));
    expect(hub.deviceList).toHaveLength(2);
    expect(hub.map.relative_humidity_leaving).toBeNull();
  });

  it('ends at the first device that is not whole', async () => {
    const { hub, receive } = hubBench();
    const whole = '<ZDev Name="a" Dev="3" DevID="Corvane-WP1-MAN" Addr="b"/>';
    // The second device lacks its DevID and Addr, and reading stops there.
    await receive(`<Velnor><ACK><ZL>${whole}<ZDev Name="a" Dev="4"/>${whole}</ZL></ACK></Velnor>`);
    expect(hub.deviceList).toHaveLength(1);
  });
});

describe('a frame of measurements', () => {
  const FRAME = '023c566e3e3c4c6f503e3131383c2f4c6f503e3c54313e31313c2f54313e3c2f566e3e0a03';

  it('is read', async () => {
    const { engine, receive, information } = hubBench();
    await receive(information('Velnor Model 410M'));
    await receive(new TextDecoder().decode(packet(FRAME)));
    expect(engine.data.pressure_evaporator).toBe(118);
    expect(engine.data.temperature_suction_line_condenser).toBeCloseTo(51.8, 9);
  });

  // The three probes are devices 0, 1 and 2, hence the prefixes Z0, Z1 and Z2. Pressures of 1.5
  // and -2.9 fall into the dead band and become 0, while 3 is kept as it is. A temperature of 0 °C
  // becomes 32 °F.
  it.each([
    ['Z0P1', '1.5', 'pressure_evaporator', 0],
    ['Z0P1', '-2.9', 'pressure_evaporator', 0],
    ['Z0P1', '3', 'pressure_evaporator', 3],
    ['Z0T1', '0', 'temperature_suction_line_condenser', 32],
    ['Z1RH', '45.5', 'relative_humidity_entering', 45.5],
    ['Z2MAN1', '100', 'pressure_static_total_external', 0.401865],
  ] as const)('%s %s gives %s %f', async (element, text, key, value) => {
    const { engine, receive, information, probes } = hubBench();
    await receive(information('Tarnic Model 410C'));
    await receive(probes('Corvane-WP1-P16', 'Corvane-WP1-RH', 'Corvane-WP1-MAN'));
    await receive(`<Vn><${element}>${text}</${element}></Vn>`);
    expect(engine.data[key]).toBeCloseTo(value, 9);
  });

  // The label is set but has no channels, so the frame is passed over. The source is undefined and
  // not null because nothing was even released.
  it('of an unknown model gives nothing', async () => {
    const { engine, receive, information } = hubBench();
    await receive(information('Velnor Model 420M'));
    await receive('<Vn><LoP>118</LoP><T1>11</T1></Vn>');
    expect([engine.data.pressure_evaporator, engine.source.pressure_evaporator]).toEqual([null, undefined]);
  });

  it('without a number for a gauge leaves its last value', async () => {
    const { engine, receive, information } = hubBench();
    await receive(information('Velnor Model 410M'));
    await receive(`<Vn><LoP>118</LoP><HiP>341</HiP></Vn>`);
    // A number of 309 nines is beyond the range of a double and would be read as Infinity, so it
    // must not count as a reading.
    await receive(`<Vn><LoP>${'9'.repeat(309)}</LoP></Vn>`);
    // Goes well past the limit of 30 silent frames: the gauges are channels that are never
    // released, neither by DISC nor by silence.
    for (let frame = 0; frame < 40; frame++) await receive('<Vn><LoP>DISC</LoP><HiP>-.-</HiP></Vn>');
    expect([engine.data.pressure_evaporator, engine.data.pressure_condenser]).toEqual([118, 341]);
  });

  it('releases an unplugged channel at once and a silent one at the 30th frame, but no captured value', async () => {
    const { engine, receive, information } = hubBench();
    await receive(information('Velnor Model 410M'));
    await receive('<Vn><T1>10</T1><T2>20</T2><T4>30</T4></Vn>');
    engine.data.temperature_outdoor_dry_bulb_captured = 1;
    await receive('<Vn><T1>DISC</T1><T4>DISC</T4></Vn>');
    expect(engine.data.temperature_suction_line_condenser).toBeNull();
    expect(engine.source.temperature_suction_line_condenser).toBeNull();
    // The frame with DISC was the first without T2. These 28 bring the count to 29, where the
    // value still stands, and the next frame makes it 30.
    for (let frame = 2; frame < 30; frame++) await receive('<Vn/>');
    expect(engine.data.temperature_liquid_line).toBe(68);
    await receive('<Vn/>');
    expect(engine.data.temperature_liquid_line).toBeNull();
    await receive('<Vn><T4>35</T4></Vn>');
    // A captured value stays at 86, that is 30 °C, through both the DISC and the new reading; 35
    // °C would have given 95.
    expect(engine.data.temperature_outdoor_dry_bulb).toBe(86);
  });

  it('feeds the vapor line of a heat pump, else the discharge line', async () => {
    const { engine, receive, information } = hubBench();
    await receive(information('Velnor Model 410M'));
    // A line that was never written is undefined and a released one is null; both mean empty here.
    const lines = () => [engine.data.temperature_discharge_line ?? null, engine.data.temperature_vapor_line ?? null];
    await receive('<Vn><T3>50</T3></Vn>');
    expect(lines()).toEqual([122, null]);
    engine.mode = 'Heat Pump';
    // The same reading again, so only the mode can have moved it from one line to the other.
    await receive('<Vn><T3>50</T3></Vn>');
    expect(lines()).toEqual([null, 122]);
    await receive('<Vn><T3>DISC</T3></Vn>');
    expect(lines()).toEqual([null, null]);
  });

  // Who may write depends on the name in the source: another instrument keeps its value, while one
  // filled in by a program gives way to a measurement.
  it('leaves what another instrument supplies, and takes over what a program filled in', async () => {
    const { hub, engine, receive, information } = hubBench();
    await receive(information('Velnor Model 410M'));
    Object.assign(engine.source, { pressure_evaporator: 'Testo', pressure_condenser: 'DozidadUzede' });
    Object.assign(engine.data, { pressure_evaporator: 100, pressure_condenser: 300 });
    await receive('<Vn><LoP>118</LoP><HiP>341</HiP></Vn>');
    expect([engine.data.pressure_evaporator, engine.data.pressure_condenser]).toEqual([100, 341]);
    // A reading that could not be written still proves that the channel is alive.
    expect(hub.monitorDisconnects.pressure_evaporator).toBe(0);
    hub.init();
    // The reset takes back what the hub wrote and leaves the other instrument's 100. The 300 that
    // was overwritten does not return.
    expect([engine.data.pressure_evaporator, engine.data.pressure_condenser]).toEqual([100, null]);
  });

  it('before the hub has told of itself changes nothing and calculates nothing', async () => {
    const { engine, receive } = hubBench();
    const pass = vi.spyOn(engine, 'runCalculations');
    // Without a label no channel table is chosen, so even well-formed readings have nowhere to go.
    await receive('<Vn><LoP>118</LoP><T1>11</T1></Vn>');
    expect(engine.source.pressure_evaporator ?? null).toBeNull();
    expect(pass).not.toHaveBeenCalled();
  });

  it('that is cut, damaged or oversized never leaves half a number', async () => {
    const { hub, engine, receive, information, probes, manifold } = hubBench();
    // A fixed seed repeats the same damage on each run, so a failure can be reproduced; the
    // assertion prints the text that caused it.
    const random = seededRandom(7);
    const below = (limit: number): number => Math.floor(random() * limit);
    // The information message has to be in the mix, since frames are ignored until one has arrived
    // whole enough to set the label.
    const messages = [manifold.frame(), information('Velnor Model 410M'), probes('Corvane-WP1-RH', 'Corvane-WP1-MAN')];
    // With calculations switched off, the check below looks at what the hub wrote and not at
    // derived results.
    vi.spyOn(engine, 'runCalculations').mockImplementation(() => undefined);
    for (let count = 0; count < 1500; count++) {
      // About half of the messages are cut to at most 399 characters, then up to three characters
      // of any message are replaced by random ones.
      const letters = [...messages[below(3)]].slice(0, random() < 0.5 ? undefined : below(400));
      for (let damaged = below(4); damaged > 0; damaged--)
        letters[below(letters.length)] = String.fromCharCode(below(256));
      await receive(letters.join(''));
      const written = Object.values(engine.data).filter((value) => typeof value === 'number');
      expect(written.every(Number.isFinite), letters.join('')).toBe(true);
    }
    // The padding alone is 65,536 characters, exactly the limit, so the markup around it takes the
    // chunk over and it is refused before parsing.
    await expect(hub.parseXML(`<Vn><LoP>1</LoP>${' '.repeat(65_536)}</Vn>`)).resolves.toBeNull();
    await expect(hub.parseXML('<Vn><!DOCTYPE a><LoP>1</LoP></Vn>')).resolves.toBeNull();
  });
});
