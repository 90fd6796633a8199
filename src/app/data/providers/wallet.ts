import type { PayApp } from '@/app/core/payment/pay_ways';
import { DioHttp, requireSignIn } from '@/app/core/utils/dio_http';
import { Failure } from '@/app/core/utils/failure';
import { asMap, asMaps, isMap, type Json } from '@/app/core/utils/json_value';
import type { PageOfRows } from '@/app/core/utils/paged_list';
import { crystals } from '@/app/core/utils/point_names';
import { type Reader, textRule } from '@/app/core/utils/readers';
import { rowsIn, totalIn } from '@/app/data/models/response_model';
import {
  CrystalRecord,
  WalletBalanceFlowModel,
  WalletBalanceModel,
  WalletBindAccountModel,
  WalletCardLedgerModel,
  WalletCardModel,
  WalletIncomeRecordModel,
  WalletTodayIncomeModel,
  walletStatusText,
} from '@/app/data/models/wallet_models';

/** The ways by which money comes into the wallet and leaves it. */
export type WalletPaymentMethod = PayApp;
/** What the wallet's server calls them. */
export const appTypes: Record<WalletPaymentMethod, string> = { wechat: 'WXPAY', alipay: 'ALIPAY' };

async function read(path: string, queryParameters: Json = {}): Promise<unknown> {
  const { data, rows } = requireSignIn(await DioHttp.get(path, { queryParameters }));
  return data ?? rows;
}

const listOf = async <T>(path: string, query: Json, { fromJson }: { fromJson: Reader<T> }) =>
  asMaps(rowsIn(await read(path, query))).map(fromJson);

const pagesOf =
  <T>(path: string, record: { fromJson: Reader<T> }) =>
  async (pageNo: number, pageSize: number): Promise<PageOfRows<T>> => ({
    rows: await listOf(path, { pageNo, pageSize }, record),
  });

export async function getWalletBalance(): Promise<WalletBalanceModel> {
  const { data, realNameAuth } = requireSignIn(await DioHttp.get('pay/wallet/balance'));
  return WalletBalanceModel.fromJson({ ...asMap(data), realNameAuth });
}

export const getWalletTodayIncome = async () =>
  WalletTodayIncomeModel.fromJson(await read('pay/wallet/records/income/today'));

export const getWalletBalanceFlow = pagesOf('pay/wallet/records/balance-flow', WalletBalanceFlowModel);
export const getWalletIncomeRecords = pagesOf('pay/wallet/records/income', WalletIncomeRecordModel);
export const getWalletCardLedger = pagesOf('pay/wallet/records/card-ledger', WalletCardLedgerModel);

/** Without a status, all cards. */
export const getWalletCards = (status = '') =>
  listOf('pay/wallet/records/cards', { status: status.trim() || undefined }, WalletCardModel);

export const getWalletBindAccounts = (appType = '') =>
  listOf('pay/wallet/bindaccount', { appType: appType.trim() || undefined }, WalletBindAccountModel);

/** The data with which Alipay asks its user for permission to link their account. */
export const getWalletAlipayMobileAuth = () => read('pay/wallet/bindaccount/alipay/mobile-auth');

export async function bindWalletAccount(authCode: string): Promise<unknown> {
  const data = { appType: 'ALIPAY', authCode };
  const reply = await DioHttp.post('pay/wallet/bindaccount/confirm', { data });
  return reply.data ?? reply.rows;
}

/** Resolves with the data that opens WeChat or Alipay, or with the address of a payment page. */
export async function createWalletRechargeOrder(
  amount: number,
  way: WalletPaymentMethod,
  cardScope = 'GENERAL',
) {
  const data = { amount, appType: appTypes[way], goodsName: '购物卡充值', cardScope };
  return (await DioHttp.post('pay/wallet/recharge', { data, extra: { loading: true, onlyReads: true } }))
    .data;
}

/** Resolves with the status text of the withdrawal; empty if the server sends none. */
export async function createWalletWithdraw(amount: number, way: WalletPaymentMethod): Promise<string> {
  const body = { amount, appType: appTypes[way] };
  const { data } = await DioHttp.post('pay/wallet/withdraw', { data: body, extra: { loading: true } });
  const status = textRule({ trim: true })('status')(asMap(data)).toUpperCase();
  // The withdrawal was refused, so no money has left the wallet.
  if (['FAILED', 'REJECTED'].includes(status)) throw new Failure(`提现${walletStatusText(status)}`);
  return walletStatusText(status);
}

export async function getWalletCrystalRecords(
  page: number,
  pageSize: number,
  direction?: 'CREDIT' | 'DEBIT',
): Promise<PageOfRows<CrystalRecord>> {
  const queryParameters = { page, pageSize, direction };
  const reply = requireSignIn(await DioHttp.get('points/points/accounts/me/records', { queryParameters }));
  const payload = reply.data ?? reply.rows;
  const { records, rows: listed, list, items } = asMap(payload);
  const rows = Array.isArray(payload) ? payload : (records ?? listed ?? list ?? items);
  if (!Array.isArray(rows) || !rows.every(isMap)) throw new Failure(`${crystals}明细返回格式异常`);
  return { rows: rows.map(CrystalRecord.fromJson), total: totalIn(payload) ?? reply.total };
}
