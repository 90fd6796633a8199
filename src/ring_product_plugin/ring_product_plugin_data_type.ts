import { isMap, type Json, JsonValue } from '@/app/core/utils/json_value';
import { type Model, model, type Reader } from '@/app/core/utils/readers';

export interface PluginResponse<T> {
  /** 0 is success; anything else is the ring's own failure code. */
  code: number;
  data: T;
}

/**
 * Throws if a value from the ring has the wrong type. Values are never converted: a health reading must not be guessed.
 * The messages end up in logs, so they name the key and never the value.
 */
const strict =
  <T>(kind: string, fits: (value: unknown) => value is T) =>
  (value: unknown, name: string): T => {
    if (fits(value)) return value;
    throw new TypeError(`${name} is not ${kind}`);
  };

export const strictly = {
  integer: strict('an integer', (value): value is number => Number.isInteger(value)),
  text: strict('a text', (value): value is string => typeof value === 'string'),
  boolean: strict('a boolean', (value): value is boolean => typeof value === 'boolean'),
  list: strict('a list', (value): value is unknown[] => Array.isArray(value)),
  map: strict('a map', isMap),
};

const decimal = /^\s*[+-]?(\d+\.?\d*|\.\d+)(e[+-]?\d+)?\s*$/i;
const asDecimal = (value: unknown, name: string) => {
  const text = strictly.text(value, name);
  if (!decimal.test(text)) throw new TypeError(`${name} is not a number`);
  return Number(text);
};

type Rule<T> = (key: string) => Reader<T>;

const required =
  <T>(read: (value: unknown, name: string) => T): Rule<T> =>
  (key) =>
  (json) =>
    read(json[key], key);

const integer = required(strictly.integer);
const text = required(strictly.text);
const boolean = required(strictly.boolean);
const decimalText = required(asDecimal);

const optionalInteger: Rule<number | undefined> = (key) => (json) =>
  key in json ? strictly.integer(json[key], key) : undefined;

const decimalTextOrZero: Rule<number> = (key) => (json) =>
  typeof json[key] === 'string' ? asDecimal(json[key], key) : 0;

const anyText: Rule<string> = (key) => (json) => String(json[key] ?? null);

/** Reads one of `members`, which the ring sends as its index. */
const member =
  <T extends string>(members: readonly T[], key: string): Reader<T> =>
  (json) => {
    const found = members[strictly.integer(json[key], key)];
    if (found === undefined) throw new RangeError(`${key} is out of range`);
    return found;
  };

const each = <K extends string, T>(rule: Rule<T>, ...keys: K[]) =>
  Object.fromEntries(keys.map((key) => [key, rule(key)])) as Record<K, Reader<T>>;

export const DeviceMcuPlatform = ['nrf52832', 'rtk8762c', 'rtk8762d', 'jl701n', 'jl632n'] as const;
export type DeviceMcuPlatform = (typeof DeviceMcuPlatform)[number];

export const DeviceType = ['watch', 'ring', 'touchRing', 'bodyTemperatureSticker', 'ecgStickers'] as const;
export type DeviceType = (typeof DeviceType)[number];

export const DeviceBatteryState = ['normal', 'low', 'charging', 'full'] as const;
export type DeviceBatteryState = (typeof DeviceBatteryState)[number];

export const DeviceRealTimeDataType = ['step'] as const;

/** What the ring can be asked to measure. The SDK takes the index, so the order matters. */
export const DeviceAppControlMeasureHealthDataType = [
  'heartRate',
  'bloodOxygen',
  'bloodPressure',
  'respirationRate',
  'bodyTemperature',
  'bloodGlucose',
] as const;
export type DeviceAppControlMeasureHealthDataType = (typeof DeviceAppControlMeasureHealthDataType)[number];

const scannedDevice = model({
  ...each(text, 'macAddress', 'deviceIdentifier', 'name'),
  rssiValue: integer('rssiValue'),
  ...each(optionalInteger, 'firmwareVersion', 'deviceSize', 'deviceColor', 'imageIndex'),
});

export type BluetoothDevice = Model<typeof scannedDevice> & {
  /** Known a moment after the ring has connected. */
  deviceFeature?: DeviceFeature;
};
export const BluetoothDevice = {
  fromJson: (json: Json): BluetoothDevice => scannedDevice.fromJson(json),
};

const basicInfo = model({
  ...each(integer, 'deviceID', 'batteryPower', 'firmwareMajorVersion', 'firmwareSubVersion'),
  deviceType: member(DeviceType, 'deviceType'),
  batteryStatus: member(DeviceBatteryState, 'batteryStatus'),
});

const unknownDevice = {
  deviceID: 0,
  batteryPower: 0,
  firmwareMajorVersion: 0,
  firmwareSubVersion: 0,
  deviceType: 0,
  batteryStatus: 0,
};

export const DeviceBasicInfo = {
  /** The ring may reply with an empty map, which counts as zeros. */
  fromJson(json: Json) {
    const info = basicInfo.fromJson(Object.keys(json).length > 0 ? json : unknownDevice);
    const subVersion = String(info.firmwareSubVersion).padStart(2, '0');
    return { ...info, firmwareVersion: `${info.firmwareMajorVersion}.${subVersion}` };
  },
};
/** `batteryPower` is in percent. */
export type DeviceBasicInfo = Model<typeof DeviceBasicInfo>;

export const StepDataInfo = model(
  each(integer, 'startTimeStamp', 'endTimeStamp', 'step', 'distance', 'calories'),
);

const SleepDetailDataInfo = model(each(integer, 'startTimeStamp', 'duration', 'sleepType'));

export const SleepDataInfo = model({
  isNewSleepProtocol: boolean('isNewSleepProtocol'),
  ...each(integer, 'startTimeStamp', 'endTimeStamp'),
  ...each(integer, 'deepSleepSeconds', 'lightSleepSeconds', 'remSleepSeconds'),
  detail: ({ detail }) => (Array.isArray(detail) ? detail.map(SleepDetailDataInfo.fromJson) : []),
});

export const HeartRateDataInfo = model(each(integer, 'startTimeStamp', 'heartRate'));

export const BloodPressureDataInfo = model(
  each(integer, 'startTimeStamp', 'systolicBloodPressure', 'diastolicBloodPressure', 'mode'),
);

export const CombinedDataDataInfo = model({
  ...each(integer, 'startTimeStamp', 'bloodOxygen', 'respirationRate', 'hrv', 'cvrr'),
  ...each(decimalTextOrZero, 'bloodGlucose', 'fat', 'temperature'),
});

export const InvasiveComprehensiveDataInfo = model({
  ...each(integer, 'startTimeStamp', 'bloodGlucoseMode', 'uricAcidMode', 'uricAcid'),
  ...each(integer, 'bloodKetoneMode', 'bloodFatMode'),
  ...each(decimalText, 'bloodGlucose', 'bloodKetone'),
  ...each(decimalText, 'totalCholesterol', 'hdlCholesterol', 'ldlCholesterol', 'triglycerides'),
});

export const SportModeDataInfo = model({
  ...each(integer, 'startTimeStamp', 'endTimeStamp', 'flag', 'sportType', 'sportTime'),
  ...each(integer, 'step', 'distance', 'calories', 'heartRate', 'minimumHeartRate', 'maximumHeartRate'),
});

/** All values are texts; a missing one is "null". */
export const BodyIndexDataInfo = model({
  ...each(anyText, 'startTimeStamp', 'endTimeStamp', 'loadIndex', 'hrvIndex', 'bodyIndex'),
  ...each(anyText, 'sympatheticActivityIndex', 'sdnHRV', 'pressureIndex', 'vo2max'),
});

export const HistoryWearInfo = model({
  startTimeStamp: (json) => JsonValue.intValue(json.startTimeStamp),
  wearType: (json) =>
    JsonValue.intValue(json[Object.keys(json).find((key) => key.endsWith('WearingType')) ?? '']),
});

export const DeviceFeature = model(
  each(
    boolean,
    'isSupportBloodPressure',
    'isSupportLanguageSettings',
    'isSupportInformationPush',
    'isSupportHeartRate',
    'isSupportOta',
    'isSupportRealTimeDataUpload',
    'isSupportSleep',
    'isSupportStep',
    'isSupportSport',
    'isSupportHRV',
    'isSupportRespirationRate',
    'isSupportBloodOxygen',
    'isSupportHistoricalECG',
    'isSupportRealTimeECG',
    'isSupportBloodPressureAlarm',
    'isSupportHeartRateAlarm',
    'isSupportAlarm',
    'isSupportAlarmTypeWakeUp',
    'isSupportAlarmTypeSleep',
    'isSupportAlarmTypeExercise',
    'isSupportAlarmTypeMedicine',
    'isSupportAlarmTypeAppointment',
    'isSupportAlarmTypeParty',
    'isSupportAlarmTypeMeeting',
    'isSupportAlarmTypeCustom',
    'isSupportInformationTypeTwitter',
    'isSupportInformationTypeFacebook',
    'isSupportInformationTypeWeiBo',
    'isSupportInformationTypeQQ',
    'isSupportInformationTypeWeChat',
    'isSupportInformationTypeEmail',
    'isSupportInformationTypeSMS',
    'isSupportInformationTypeCall',
    'isSupportInformationTypeTelegram',
    'isSupportInformationTypeSkype',
    'isSupportInformationTypeSnapchat',
    'isSupportInformationTypeLine',
    'isSupportInformationTypeLinkedIn',
    'isSupportInformationTypeInstagram',
    'isSupportInformationTypeMessenger',
    'isSupportInformationTypeWhatsApp',
    'isSupportWristBrightScreen',
    'isSupportDoNotDisturbMode',
    'isSupportBloodPressureLevelSetting',
    'isSupportFactorySettings',
    'isSupportFindDevice',
    'isSupportFindPhone',
    'isSupportAntiLostReminder',
    'isSupportSedentaryReminder',
    'isSupportUploadDataEncryption',
    'isSupportCall',
    'isSupportECGDiagnosis',
    'isSupportTomorrowWeather',
    'isSupportTodayWeather',
    'isSupportSearchAround',
    'isSupportWeChatSports',
    'isSupportSkinColorSettings',
    'isSupportTemperature',
    'isSupportPressure',
    'isSupportMusicControl',
    'isSupportTheme',
    'isSupportElectrodePosition',
    'isSupportBloodPressureCalibration',
    'isSupportCVRR',
    'isSupportAxillaryTemperatureMeasurement',
    'isSupportTemperatureAlarm',
    'isSupportTemperatureCalibration',
    'isSupportHostInfomationEdit',
    'isSupportManualPhotographing',
    'isSupportShakePhotographing',
    'isSupportFemalePhysiologicalCycle',
    'isSupportWatchFace',
    'isSupportAddressBook',
    'isECGResultsAccurate',
    'isSupportMountaineering',
    'isSupportFootball',
    'isSupportPingPang',
    'isSupportOutdoorRunning',
    'isSupportIndoorRunning',
    'isSupportOutdoorWalking',
    'isSupportIndoorWalking',
    'isSupportRealTimeMonitoring',
    'isSupportBadminton',
    'isSupportWalk',
    'isSupportSwimming',
    'isSupportPlayBall',
    'isSupportRopeSkipping',
    'isSupportRiding',
    'isSupportFitness',
    'isSupportRun',
    'isSupportIndoorRiding',
    'isSupportStepper',
    'isSupportRowingMachine',
    'isSupportSitUps',
    'isSupportJumping',
    'isSupportWeightTraining',
    'isSupportYoga',
    'isSupportOnFoot',
    'isSupportSyncRealSportData',
    'isSupportStartHeartRateMeasurement',
    'isSupportStartBloodPressureMeasurement',
    'isSupportStartBloodOxygenMeasurement',
    'isSupportStartBodyTemperatureMeasurement',
    'isSupportStartPressureMeasurement',
    'isSupportStartRespirationRateMeasurement',
    'isSupportStartBloodGlucoseMeasurement',
    'isSupportStartHRVMeasurement',
    'isSupportCustomWatchface',
    'isSupportAccurateBloodPressureMeasurement',
    'isSupportSOS',
    'isSupportBloodOxygenAlarm',
    'isSupportAccurateBloodPressureRealTimeDataUpload',
    'isSupportInformationTypeViber',
    'isSupportInformationTypeOther',
    'isFlipCustomDialColor',
    'isSupportFiveSpeedBrightness',
    'isSupportVibrationIntensitySetting',
    'isSupportScreenTimeSetting',
    'isSupportScreenBrightnessAdjust',
    'isSupportBloodGlucose',
    'isSupportSportPause',
    'isSupportMotionDelayDisconnect',
    'isSupportDrinkWaterReminder',
    'isSupportBusinessCard',
    'isSupportUricAcid',
    'isSupportVolleyball',
    'isSupportKayak',
    'isSupportRollerSkating',
    'isSupportTennis',
    'isSupportGolf',
    'isSupportEllipticalMachine',
    'isSupportDance',
    'isSupportRockClimbing',
    'isSupportAerobics',
    'isSupportOtherSports',
    'isSupportBloodKetone',
    'isSupportAliPay',
    'isSupportAndroidBind',
    'isSupportRespirationRateAlarm',
    'isSupportBloodFat',
    'isSupportIndependentMonitoringTime',
    'isSupportLocalRecordingFileUpload',
    'isSupportPhysiotherapyRecords',
    'isSupportInformationTypeZoom',
    'isSupportInformationTypeTikTok',
    'isSupportInformationTypeKaKaoTalk',
    'isSupportSleepReminder',
    'isSupportDeviceSpecificationsSetting',
    'isSupportLocalSportDataUpload',
  ),
);
export type DeviceFeature = Model<typeof DeviceFeature>;
