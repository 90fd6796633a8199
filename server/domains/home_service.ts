import type { Int64, Json } from '../../src/app/core/utils/json_value.ts';
import { byId, type Call, isSameId, type MakeDomain, paged, refuse, timeText } from '../domain.ts';
import { metresFrom } from '../seeds/places.ts';
import { addressFor, addressText } from '../shared/addresses.ts';
import { type Category, catalogueOf, priceOf, shopOf, type Worker } from '../shared/catalogue.ts';
import { discounted, pointsQuote } from '../shared/coupons.ts';
import { fenOf, yuan } from '../shared/ledger.ts';
import {
  distanceText,
  type Offer,
  offerOf,
  offersOf,
  priceText,
  searchOffers,
  unitOf,
} from '../shared/offers.ts';
import { type Order, orderFor, orderFromApp, payOrder, states } from '../shared/orders.ts';
import { type Review, reviewCounts, reviewsOf, reviewsOfKind } from '../shared/reviews.ts';

/** A worker's hours on the seven days of the week. The day off depends on the worker, the break at noon doesn't. */
function workTimes({ id }: Worker) {
  const restDay = (Number(BigInt(id) % 6n) || 7) as number;
  return [1, 2, 3, 4, 5, 6, 7].map((day) =>
    day === restDay ? { day, type: 1 } : { day, type: 0, timeList: ['8:30-12:00', '13:30-19:30'] },
  );
}

/** Services at home: categories, technicians, their shops, and booking them. */
export const homeService: MakeDomain = (world) => {
  const categories = () => catalogueOf(world).categories.filter(({ trade }) => trade === 'service');
  const categoryRow = ({ id, name, picture, parent }: Category) => ({
    id,
    parent: parent?.id ?? 0,
    productName: name,
    parentName: parent?.name ?? name,
    imgUrl: world.file(picture),
  });
  /** The top-level categories in which something is offered. */
  const topLevel = () =>
    categories().filter(
      (top) =>
        !top.parent &&
        offersOf(world).some(({ product: { category } }) => category === top || category.parent === top),
    );

  const reviewRow = ({ id, by, product, stars, text, pictures, isAnonymous, time }: Review) => ({
    id,
    nickname: isAnonymous ? '' : by.nickName,
    headimg: isAnonymous ? '' : world.file(by.avatar),
    createTime: timeText(time),
    commentsContent: text,
    productName: product.name,
    commentsStar: stars,
    commentsPhoto: pictures.map((picture) => world.file(picture)),
    prices: [{ specTitle: '', specName: unitOf(product.specs[0]), productPrice: product.specs[0].fen / 100 }],
  });
  const reviewsAbout = ({ product }: Offer) => reviewsOf(world).filter((one) => one.product === product);
  const inShop = (id: unknown) => offersOf(world).filter(({ worker }) => isSameId(worker.shop.id, id));

  function detail({ query }: Call) {
    const offer = offerOf(world, query.employeeId, query.productId);
    const { product, worker } = offer;
    const { shop } = product;
    return {
      id: offer.id,
      employeesId: worker.id,
      serProductId: product.id,
      serProductName: product.name,
      tenantId: shop.id,
      tenantName: shop.name,
      phone: shop.phone,
      serName: worker.name,
      sex: Number(worker.sex),
      commentsStar: worker.score,
      sales: product.sold,
      orderNum: product.sold,
      detail: worker.text,
      firstImg: world.file(worker.avatar),
      distanceByUnit: distanceText(metresFrom(query, shop.place)),
      specName: product.specs[0].name,
      serviceDes: `<p>${product.text}</p>`,
      commentVO: reviewCounts(reviewsAbout(offer)),
      specList: product.specs.map((spec) => ({
        id: spec.id,
        serProductId: product.id,
        tenantId: shop.id,
        specTitle: spec.name,
        specName: unitOf(spec),
        productPrice: spec.fen / 100,
        originalPrice: spec.oldFen / 100,
        firstImg: world.file(product.pictures[0] as string),
        employeeId: worker.id,
      })),
      workTimeList: workTimes(worker),
    };
  }

  const orderRow = ({ id, no, fen, points, more }: Order) => ({
    id,
    orderNo: no,
    orderMoney: yuan(fen - points),
    createTime: timeText(world.now()),
    serviceTime: more.serviceTime,
  });

  /** Checks a booking and works out what it costs. */
  function booked({ body, resident: buyer }: Call) {
    const [item = {}] = (body.specList ?? []) as Json[];
    const { product, worker } = offerOf(world, body.id);
    const { spec, fen } = priceOf(product, item.id, Number(item.num));
    const address = addressFor(world, buyer, body.addressId);
    const serviceTime = String(body.disTime).replace('T', ' ').slice(0, 19);
    if (!(Number(body.serviceTime) > world.now())) refuse('服务时间已过，请重新选择');
    checkTime(worker, serviceTime);
    const price = discounted(world, {
      buyer,
      shopId: product.shop.id,
      fen,
      couponId: body.couponsId,
      usesPoints: body.loveBeanUse === 1,
      shownFen: fenOf(body.money),
    });
    const order = {
      business: 'service' as const,
      buyer,
      itemId: product.id,
      shopId: product.shop.id,
      title: product.name,
      picture: product.pictures[0] as string,
      spec: spec.name,
      fen: price.fen,
      points: price.points,
      more: {
        contactName: address.name,
        contactPhone: address.phone,
        serviceAddress: addressText(address),
        serviceTime,
        startsAt: body.serviceTime,
        remark: body.remark,
        employeesId: worker.id,
        employeesName: worker.name,
      },
    };
    return { order, coupon: price.coupon };
  }

  function checkTime(worker: Worker, text: string) {
    const day = new Date(`${text.slice(0, 10)}T00:00Z`).getUTCDay() || 7;
    const { timeList = [] } = workTimes(worker)[day - 1] ?? {};
    const minutes = (time = '') => time.split(':').reduce((sum, part) => sum * 60 + Number(part), 0);
    const start = minutes(text.slice(11, 16));
    const works = timeList.some((range) => {
      const [from, until] = range.split('-').map(minutes);
      return start >= (from ?? 0) && start < (until ?? 0);
    });
    if (!works) refuse('该时段不在服务时间内，请重新选择');
  }

  const shopReviews = (id: unknown) => {
    const shop = shopOf(world, id);
    return reviewsOf(world).filter(({ product }) => product.shop === shop && product.trade === 'service');
  };

  return {
    calls: {
      'GET visit/serProduct/homeTop': () => ({
        typeList: topLevel().map(categoryRow),
        siftList: offersOf(world)
          .filter(
            ({ product }, i, all) => all.findIndex((one) => one.product.category === product.category) === i,
          )
          .slice(0, 4)
          .map(({ product }) => ({
            ...categoryRow(product.category),
            imgActivity: world.file(product.pictures[0] as string),
            price: String(product.specs[0].fen / 100),
          })),
      }),
      'GET visit/serProduct/getTypeListForUser': () => topLevel().map(categoryRow),
      'GET visit/serProduct/findParentByDisplayMode': () => topLevel().map(categoryRow),
      'GET visit/serProduct/getTwoTypeListForUser': ({ query }) =>
        categories()
          .filter(({ parent }) => String(parent?.id) === query.typeId)
          .map(categoryRow),
      'GET visit/api/product/search/getProductList': ({ query }) =>
        paged(searchOffers(world, { ...query, mallType: 3 }, ['near', 'good', 'sold', 'cheap']), query),

      'GET visit/serEmployees/getEmployeeInfoForUser': detail,
      'GET visit/serEmployees/productDetailPage': ({ query }) => {
        const product = byId(catalogueOf(world).products, query.productId);
        const about = reviewsOf(world).filter((one) => one.product === product);
        return paged(reviewsOfKind(about, query.type).map(reviewRow), query);
      },

      'GET visit/serEmployees/getTenantInfoForUser': ({ query }) => {
        const shop = shopOf(world, query.tenantId);
        const sold = catalogueOf(world).products.filter((one) => one.shop === shop);
        return {
          tenant: {
            id: shop.id,
            name: shop.name,
            logo: world.file(shop.picture),
            profiles: shop.text,
            address: shop.place.address,
            contactPhone: shop.phone,
            businessImg: world.file('licences/business.svg'),
            serviceNum: sold.reduce((sum, one) => sum + one.sold, 0),
            receivingNum: 98,
          },
          commentVO: reviewCounts(shopReviews(shop.id)),
          shopPhoto: [...new Set([shop.picture, ...sold.flatMap(({ pictures }) => pictures)])]
            .slice(0, 4)
            .map((picture) => world.file(picture)),
        };
      },
      'GET visit/serTenant/getHomeTenantEmployeesForUser': ({ query }) => {
        const found = inShop(query.tenantId).map(({ product }) => product.category);
        return [...new Set(found)].map(categoryRow);
      },
      'GET visit/serEmployees/findShopEmployeess': ({ query }) => {
        const team = catalogueOf(world).workers.filter(({ shop }) => isSameId(shop.id, query.tenantId));
        const rows = team.map(({ id, name, avatar, shop }) => ({
          id,
          serName: name,
          image: world.file(avatar),
          productName: inShop(shop.id).find(({ worker }) => worker.id === id)?.product.category.name,
          distance: distanceText(metresFrom(query, shop.place)),
        }));
        return paged(rows, query);
      },
      'GET visit/serTenant/getHomeTenantProjectByIdForUser': ({ query }) => {
        const rows = inShop(query.tenantId)
          .filter(({ product }) => query.parent === '0' || isSameId(product.category.id, query.parent))
          .map(({ id, product, worker, picture }) => ({
            id,
            serProductId: product.id,
            serProductName: product.name,
            tenantId: product.shop.id,
            tenantName: product.shop.name,
            serName: worker.name,
            sales: product.sold,
            firstImg: world.file(picture),
            distanceByUnit: distanceText(metresFrom(query, product.shop.place)),
            specName: priceText(product),
            greatComments: product.score,
            detail: product.text,
          }));
        return paged(rows, query);
      },
      'GET visit/api/ser/productComments/getCommentListByTenantId': ({ query }) =>
        paged(reviewsOfKind(shopReviews(query.tenantId), query.type).map(reviewRow), query),

      'GET visit/app/love/openLoveBeanOrder': ({ query, resident }) =>
        pointsQuote(world, resident, fenOf(query.money)),
      'POST visit/app/ser/order/buyProduct': (call) => {
        const { order: what, coupon } = booked(call);
        const { payType, password } = call.body;
        const order = orderFromApp(world, what, { isPaidNow: payType === 1, password });
        if (coupon) coupon.orderId = order.id;
        return [orderRow(order)];
      },
      'POST visit/app/ser/order/judgeServiceOrder': ({ query, resident }) => {
        const { state, more } = own(resident, query.orderId);
        if (state !== states.service.unpaid) refuse('订单已支付或已失效');
        if (Number(more.startsAt ?? Number.POSITIVE_INFINITY) < world.now())
          refuse('服务时间已过，请重新预约');
      },
      'POST visit/app/ser/order/orderNotPayYes': ({ query, resident }) => {
        const order = own(resident, query.orderId);
        payOrder(world, order, 'balance', query.password);
        return orderRow(order);
      },
    },
  };

  function own(resident: Call['resident'], id: Int64 | string | undefined) {
    const order = orderFor(world, resident, id, 'buyer');
    return order.business === 'service' ? order : refuse('订单不存在');
  }
};
