// An air conditioner or heat pump in balance: compressor, metering device, both coils and the charge are solved together,
// by the physics of each and never by the app's targets. Temperatures in °F, pressures in psia, heat in Btu/h, and all of
// it for one nominal ton.

// The refrigerant's heat in shares of its latent heat at 40 °F, which differ little between those used for comfort.
const LIQUID_HEAT = 0.0042;
const VAPOR_HEAT = 0.0024;
const liquidHeat = (temperature) => LIQUID_HEAT * (temperature - 40);
const vaporHeat = (temperature, superheat) => 1 + 0.0011 * (temperature - 40) + VAPOR_HEAT * superheat;
/** What a compressor adds to the vapor's heat at a ratio of pressures. */
const compression = (ratio) => 1.55 * (ratio ** 0.107 - 1);

/** Pounds of water in a pound of air. */
function moisture(temperature, humidity, atmosphere) {
  const celsius = (temperature - 32) / 1.8;
  const vapor = (humidity / 100) * 0.08865 * Math.exp((17.62 * celsius) / (243.12 + celsius));
  return (0.622 * vapor) / (atmosphere - vapor);
}
const enthalpy = (temperature, water) => 0.24 * temperature + water * (1061 + 0.444 * temperature);

const between = (value, least, most) => Math.min(Math.max(value, least), most);

/** Where a falling function goes through 0. */
function zero(falling, from, to) {
  for (let step = 0; step < 20; step++) {
    const middle = (from + to) / 2;
    if (falling(middle) > 0) from = middle;
    else to = middle;
  }
  return (from + to) / 2;
}

/** What a fault changes. Charge and airflow are shares of what is right; the others are 0 in a sound system. */
export const SOUND = {
  charge: 1,
  airflow: 1,
  /** The share of its opening that a clogged device or drier has lost. */
  restriction: 0,
  /** The share that a piston's hole is too large. */
  wrongPiston: 0,
  /** The share of its air that the outdoor coil has lost. */
  fouling: 0,
  /** The share of its flow that the compressor lets back. */
  wear: 0,
  /** How much warmer than its line a valve's bulb is, °F. */
  looseBulb: 0,
  /** Air in the refrigerant, as a share of the head pressure. */
  foreignGas: 0,
};

const STANDARD_DAYS = {
  summer: { outdoor: 95, indoor: 80, humidity: 51, atmosphere: 14.696 },
  winter: { outdoor: 47, indoor: 70, humidity: 40, atmosphere: 14.696 },
};

export class HeatPump {
  /** `house`: what is right there. `fluid`: the refrigerant's pressure for a temperature, and back, at both ends of its glide. */
  constructor(house, fluid, fault) {
    Object.assign(this, SOUND, { fluid, house: { ...house, perTon: 400 } });
    const [suction, head] = [fluid.dewPressure(45), fluid.bubblePressure(115)];
    this.displacement = (house.strength * 15800 * 515) / suction / (1 - 0.035 * (head / suction - 1));
    this.size(house, false);
    if (house.heats) this.size(house, true);
    Object.assign(this, { house }, fault);
    // A compressor of several stages, and its fan, at the lower one.
    this.displacement *= house.stage ?? 1;
    this.airflow *= house.stage ?? 1;
  }

  /** The maker chooses the metering device and the charge for a standard day. */
  size({ device, superheat, subcooling, winterSubcooling }, heats) {
    Object.assign(this.house, { heats, weather: heats ? STANDARD_DAYS.winter : STANDARD_DAYS.summer });
    const wanted = heats ? winterSubcooling : subcooling;
    const state = this.settle(
      (now) => now.superheat - (device === 'TXV' ? superheat : heats ? 8 : 12),
      (now) => wanted - now.subcooling,
    );
    this.hole = state.flow / state.pull;
    // What is too much in winter is too much in summer as well, by weight.
    this.summerCharge = heats ? this.summerCharge : state.holds;
    this.rightCharge = state.holds;
  }

  /** The temperatures at which the coil gets as much as the compressor draws, and the charge finds its place. */
  settle(feeds, lacks) {
    const { weather, heats } = this.house;
    const [warm, cold] = heats ? [weather.indoor, weather.outdoor] : [weather.outdoor, weather.indoor];
    const coilAt = (condensing) => zero((coil) => feeds(this.at(coil, condensing)), cold - 75, cold - 1);
    const condensing = zero((t) => lacks(this.at(coilAt(t), t)), warm + 2, warm + 75);
    return this.at(coilAt(condensing), condensing);
  }

  get state() {
    const { house, hole, rightCharge, summerCharge, charge, restriction, wrongPiston, looseBulb } = this;
    const opening = (1 - restriction) * (house.device === 'TXV' ? 1.5 : 1 + wrongPiston);
    const lift = ({ superheat }) =>
      house.device === 'TXV' ? between((superheat + looseBulb - house.superheat) / 6 + 0.67, 0.02, 1) : 1;
    return this.settle(
      (now) => hole * opening * lift(now) * now.pull - now.flow,
      (now) => rightCharge + (charge - 1) * summerCharge - now.holds,
    );
  }

  /** The air of both coils: what it carries per °F, and how much of that the coil takes up by its size. */
  get coils() {
    const { perTon, weather, approach, coil } = this.house;
    const density = weather.atmosphere / 14.696;
    const flow = perTon * this.airflow;
    const share = 1 - this.fouling;
    return {
      indoor: { carries: 1.08 * flow * density, size: coil * (400 / flow) ** 0.5, inner: 2100 / coil },
      outdoor: { carries: (20700 / approach) * share * density, size: 1.5 * share ** -0.5, inner: 3200 },
    };
  }

  /** All that follows from the dew point in the one coil and the bubble point in the other. */
  at(coil, condensing) {
    const { fluid, house, wear, foreignGas } = this;
    const { indoor, outdoor } = this.coils;
    const { weather, heats } = house;
    const [cold, hot] = heats ? [outdoor, indoor] : [indoor, outdoor];
    const [coldAir, hotAir] = heats ? [weather.outdoor, weather.indoor] : [weather.indoor, weather.outdoor];
    const suction = fluid.dewPressure(coil);
    const head = fluid.bubblePressure(condensing) * (1 + foreignGas);
    const ratio = Math.max(head / suction, 1);
    const pumped = Math.max(1 - 0.035 * (ratio - 1) - (wear * ratio) / 3, 0.05);
    const flow = (this.displacement * pumped * suction) / (coil + 470);

    // The condenser: vapor fills what it needs, and liquid the rest.
    const gas = vaporHeat(coil, 10) + 0.95 * compression(ratio);
    const carries = hot.carries * Math.max(condensing + fluid.glide / 2 - hotAir, 1);
    const sheds = flow * (gas - liquidHeat(condensing));
    const most = carries * (1 - Math.exp(-hot.size));
    const full = sheds < most ? 1 + Math.log(1 - sheds / carries) / hot.size : 0;
    const flash = Math.max(sheds - most, 0) / flow / 0.8;
    const subcooling = (condensing - hotAir) * (1 - Math.exp(-6 * full));

    // The evaporator: liquid boils in what it needs, and the rest warms vapor.
    const surface = this.coldSurface(cold, coldAir, coil - 0.4 * fluid.glide);
    const enters = liquidHeat(condensing - subcooling) + 0.8 * flash;
    const dry = (superheat) => -Math.log(1 - superheat / (coldAir - coil)) / 3;
    const excess = (superheat) =>
      surface.capacity * Math.max(1 - dry(superheat), 0) ** 0.7 - flow * (vaporHeat(coil, superheat) - enters);
    const superheat = zero(excess, 0, 0.98 * (coldAir - coil));
    const unboiled = Math.max(-excess(0) / flow, 0);
    const capacity = Math.min(flow * (vaporHeat(coil, superheat) - enters), surface.capacity);

    const [coldVolume, hotVolume] = heats ? [1, 0.6] : [0.6, 1];
    return {
      sheds: sheds + flow * LIQUID_HEAT * subcooling,
      coil,
      condensing,
      suction,
      head,
      flow,
      subcooling,
      superheat,
      capacity,
      surface,
      pull: (Math.sqrt(Math.max(head - suction, 1)) * (1 + 0.02 * subcooling)) / (1 + 10 * flash),
      holds:
        hotVolume * (0.22 + 0.6 * full) +
        coldVolume * 0.5 * (1 - Math.min(dry(superheat), 1)) * (1 + 4 * unboiled) +
        0.25 / (1 + 7 * flash),
    };
  }

  /** How warm the air makes a coil full of boiling refrigerant, and what heat that takes from it. */
  coldSurface({ carries, size, inner }, temperature, coil) {
    const { weather, heats } = this.house;
    const { atmosphere } = weather;
    const water = moisture(temperature, heats ? 75 : weather.humidity, atmosphere);
    const touches = (carries / 0.244) * (1 - Math.exp(-size));
    const takes = (surface) =>
      touches * (enthalpy(temperature, water) - enthalpy(surface, Math.min(water, moisture(surface, 100, atmosphere))));
    const surface = zero((t) => inner * (coil - t) + takes(t), coil, temperature);
    return { surface, capacity: takes(surface) };
  }

  /** What gauges, clamps and air probes show, °F, psig and %. */
  get readings() {
    const { house, state } = this;
    const { weather, heats } = house;
    const { indoor } = this.coils;
    const { outdoor, atmosphere } = weather;
    const water = moisture(weather.indoor, weather.humidity, atmosphere);
    // Where the coil only warms vapor, it hardly cools the air.
    const { surface, capacity } = state.surface;
    const touched = (1 - Math.exp(-indoor.size)) * Math.min(state.capacity / capacity, 1);
    const supply = heats
      ? weather.indoor + state.sheds / indoor.carries
      : weather.indoor - touched * (weather.indoor - surface);
    const left = heats ? water : water - touched * Math.max(water - moisture(surface, 100, atmosphere), 0);
    // The suction line gains a little on its way, the liquid line loses some.
    const suctionLine = state.coil + state.superheat + (heats ? 0 : 2);
    // In cooling, the valve of a mini-split is outdoors: behind it the line is as cold as the coil.
    const isMeteredOutdoors = house.systemType === 'Mini-split' && !heats;
    const gauges = {
      pressure_evaporator: state.suction - atmosphere,
      pressure_condenser: state.head - atmosphere,
    };
    const hygrometers = {
      relative_humidity_entering: weather.humidity,
      relative_humidity_leaving: Math.min((100 * left) / moisture(supply, 100, atmosphere), 98),
    };
    return {
      ...(house.hasGauges === false ? {} : gauges),
      ...(house.hasHygrometer === false ? {} : hygrometers),
      temperature_suction_line_condenser: suctionLine,
      temperature_liquid_line: isMeteredOutdoors ? state.coil + 2 : state.condensing - state.subcooling,
      temperature_outdoor_dry_bulb: outdoor,
      temperature_entering_dry_bulb: weather.indoor,
      temperature_leaving_dry_bulb: supply,
    };
  }
}
